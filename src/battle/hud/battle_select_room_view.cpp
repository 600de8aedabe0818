/*
 * Offers rooms as cards and returns the one that the player taps. The view makes a card for each
 * room, fades in, waits for one shared result that the cards' click handlers can set, and fades
 * out before it returns. A card chooses its title, text and icon by the type of its room; a
 * special room is looked up through its event row first.
 */
#include "battle/hud/battle_select_room_view.h"

#include "common/localization/localize.h"
#include "common/sound/sound_extension.h"
#include "common/tables/sprite_tables.h"
#include "data/run/data_stage_room_event.h"
#include "engine/anim/tween.h"
#include "engine/templates/template.h"
#include "master/battle_masters.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(BattleSelectRoomViewItem);
REGISTER_COMPONENT(BattleSelectRoomView);

Stream<Unit> BattleSelectRoomViewItem::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch);
}

void BattleSelectRoomViewItem::Initialize(const DataStageRoomBase& room) {
  switch (room.RoomType) {
    case E_RoomType::Battle:
    case E_RoomType::Boss:
      return Show(Localize::Get(E_Localize::UI_ROOM_SELECT_BATTLE_NAME),
                  Localize::Get(E_Localize::UI_ROOM_SELECT_BATTLE_DESC), E_BattleSelectRoomType::Battle);
    case E_RoomType::Relic:
      return ShowRelicShop();
    case E_RoomType::Special:
      if (auto* eventRoom = dynamic_cast<const DataStageRoomEvent*>(&room);
          eventRoom && eventRoom->EventMaster)
        InitializeEvent(*eventRoom->EventMaster);
      return;
    // Other types leave the card with the texts and icon of its template.
    default:
      return;
  }
}

void BattleSelectRoomViewItem::Show(std::string title, std::string desc,
                                    std::optional<E_BattleSelectRoomType> icon) {
  Ui::Text(_title, std::move(title));
  Ui::Text(_desc, std::move(desc));
  // Without an icon, or with one that the table lacks, the card keeps the sprite it has.
  auto sprite = icon ? BattleSelectRoomIconTable::Find(*icon) : nullptr;
  if (sprite && _icon) _icon->sprite = sprite;
}

// The row's type decides which table EventId belongs to. Relic events look just like relic rooms,
// DeathCall has a table of its own, and every other valid type is looked up in PomeranianMaster.
// An id that is not found leaves the card unchanged.
void BattleSelectRoomViewItem::InitializeEvent(const SpecialRoomConfigMaster& row) {
  auto type = TryParseEnum<E_StageEventType>(row.SpecialType);
  if (!type) {
    LogError("Invalid Event Type : {}", row.EventId);
    return;
  }
  if (*type == E_StageEventType::Relic) return ShowRelicShop();
  if (*type == E_StageEventType::DeathCall) {
    if (auto call = DeathCallMaster::Get(row.EventId))
      Show(Localize::Get(call->NameKey), Localize::Get(call->DescKey), std::nullopt);
  } else if (auto dog = PomeranianMaster::Get(row.EventId)) {
    Show(Localize::Get(dog->NameKey), Localize::Get(dog->DescKey), E_BattleSelectRoomType::Pome);
  }
}

void BattleSelectRoomViewItem::ShowRelicShop() {
  Show(Localize::Get(E_Localize::UI_ROOM_SELECT_RELIC_NAME),
       Localize::Get(E_Localize::UI_ROOM_SELECT_RELIC_DESC), E_BattleSelectRoomType::Relic);
}

auto BattleSelectRoomView::InitializeAsync(std::vector<Room> rooms) -> Task<Room> {
  _root->alpha = 0;
  _itemPrefab->Host().SetActive(false);
  // Each handler holds a copy, and all copies must lead to the same result, or the wait below
  // would not end.
  Completion<Room> chosen;
  for (auto& room : rooms) {
    auto& card = Instantiate(*_itemPrefab, _itemRoot.Get());
    // Needed since the template has just been switched off.
    card.Host().SetActive(true);
    card.Initialize(*room);
    card.OnClick()
        .Subscribe([chosen, room] {
          SoundExtension::Play(E_Se::Choices);
          chosen.Set(room);
        })
        .AddTo(*this);
  }
  // The handlers are in place before the fade, so a tap can choose while the cards still appear.
  co_await FadeAsync(1);
  auto room = co_await chosen.GetTask();
  co_await FadeAsync(0);
  co_return room;
}

Task<> BattleSelectRoomView::FadeAsync(float alpha) {
  co_await Tween::To(*_root, &CanvasGroup::alpha, alpha, 0.2f);
}

}  // namespace Korvane

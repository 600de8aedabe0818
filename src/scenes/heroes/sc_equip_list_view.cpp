/*
 * Shows the bag beside a hero's slot and keeps track of the piece chosen for it. A tapped piece
 * passes the checks in Choose, is marked and goes out as an event; wearing and comparing are
 * likewise only asked for here and carried out by the subscriber. The model is a snapshot, so
 * InitializeAsync must be called again after the bag has changed.
 */
#include "scenes/heroes/sc_equip_list_view.h"

#include "data/enums/conversions.h"

namespace Korvane {

using namespace HeroScreens;

REGISTER_COMPONENT(ObjContentType);
REGISTER_COMPONENT(ScEquipListView);

void ScEquipListView::OnCreated() {
  FollowOrder(*_filterEquipment, *this, _order, [this] { Sort(); });
  OnTap(_equipListView->OnClick(), this, &ScEquipListView::Choose);
  OnTap(_compareButton, this, &ScEquipListView::Compare);
  OnTap(_changeButton, this, [this] {
    if (_selectViewItem->IsEmpty()) return Ui::Toast("TOASTMSG_COMMON_CHOOSE_EQUIP");
    OnClickEquip.Publish(PiecePtr(_selectViewItem->Data));
  });
}

Task<> ScEquipListView::InitializeAsync(ScEquipListModel model) {
  _model = std::move(model);
  auto hero = _model.CurrentCharacter;
  for (auto& part : _heroParts) Ui::Show(part, hero != nullptr);
  _order.Sort = E_InventorySort::Rarity;
  // Set silently, so that the sorting runs once, by the call below.
  _filterEquipment->SortDropdown()->SetSilently(0);
  Sort();
  // The rest needs a hero: MarkItem, for one, reads his weapon type.
  if (!hero) co_return;

  _character->InitializeAsync(hero->DataCharacter, _characterRaycast).Forget();
  _changeButton->SetName(
      Localize::Get(_model.CurrentEquip ? "UI_EQUIP_DETAIL_BTN_REPLACEMENT" : "UI_COMMON_TXT_EQUIP"));
  MarkItem(nullptr);
  co_await _equipViewItem->InitializeAsync(_model.CurrentEquip, _model.CurrentSlot, hero->WeaponType());
  co_await _characterStatusView->InitializeAsync(hero->DataCharacter, false);
}

void ScEquipListView::Sort() {
  _shown = ListEquipment(_model.Equips, _order, {});
  _equipListView->Show(_shown, _model.CurrentSlot);
}

void ScEquipListView::Choose(PiecePtr piece) {
  auto& hero = _model.CurrentCharacter;
  if (!hero) return _equipListView->SelectItem(piece);
  if (piece->DataEquip->EquipType != ConvertEquipType(_model.CurrentSlot))
    return Ui::Toast("NOT_EXCHANGE_EQUIP_SLOT");
  if (!CanWield(hero->WeaponType(), *piece)) return Ui::Toast("DIFFERENT_WEAPON_SLOT");
  // A piece worn by another hero may be chosen; one that this hero already wears is passed over
  // without a message.
  if (piece->RevenantIdx != hero->Uid) SelectItem(piece);
}

void ScEquipListView::SelectItem(const PiecePtr& equipModel) {
  // Marked before publishing, so that the subscriber finds the buttons already set for this piece.
  MarkItem(equipModel);
  OnClickEquipIcon.Publish(equipModel);
}

void ScEquipListView::MarkItem(const PiecePtr& equipModel) {
  _equipListView->SelectItem(equipModel);
  _selectViewItem->InitializeAsync(equipModel, _model.CurrentSlot, _model.CurrentCharacter->WeaponType())
      .Forget();
  _changeButton->SetButtonType(ButtonTypeOf(equipModel != nullptr));
  _compareButton->SetButtonType(ButtonTypeOf(equipModel && _model.CurrentEquip));
}

// The player may put on whichever candidate he turns to, so only those that fit are offered.
void ScEquipListView::Compare() {
  auto chosen = _selectViewItem->Data;
  if (!chosen) return Ui::Toast("TOASTMSG_COMMON_CHOOSE_EQUIP");
  auto& hero = *_model.CurrentCharacter;
  auto candidates =
      ObjFilterEquipment::Filter(_shown, ConvertEquipType(_model.CurrentSlot), E_EquipGrade::Default);
  // If the hero wears piece 12 and piece 30 is chosen, 12 drops out and 30 stays. The chosen piece
  // is never removed here, since the comparison starts from it.
  std::erase_if(candidates,
                [&](auto& piece) { return piece->RevenantIdx == hero.Uid && piece->Uid != chosen->Uid; });
  OnClickCompareItem.Publish({chosen, std::move(candidates)});
}

}  // namespace Korvane

/*
 * Turns items, cosmetics, skins and memory pieces into a picture with a number on the button. A
 * reward is tried as a cosmetic, then as an item, and what is neither gets its picture alone.
 * Items that are memory pieces are mostly passed on to the overloads for their hero, which show
 * the hero's piece and rarity. Numbers end in `SetCount`, either plain or as a ratio with
 * progress.
 */
#include "ui/icons/item_icon_view.h"

#include "data/characters/data_character_hero.h"
#include "data/rewards/data_reward.h"
#include "data/rewards/reward_extension.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(ItemIconView);

void ItemIconView::Initialize(Reward data) {
  if (auto cosmetic = RewardExtension::GetDataCosmetic(data)) return Initialize(*cosmetic);
  auto item = RewardExtension::GetDataItem(data);
  if (!item) return ShowOther(data);
  if (auto hero = CheckMemoryPiece(*item)) {
    Initialize(*hero, item->Count);
  } else {
    Initialize(*item);
    // Clears the mark that a profile image may have left on a reused icon.
    _button->SetEtc(0);
  }
  if (_newObj) _newObj->SetActive(false);
}

// A hero or a piece of equipment among items has only its picture.
void ItemIconView::ShowOther(const Reward& reward) {
  auto icon = Icon::Of(reward);
  // A reward without a picture is logged, and the icon keeps what it had.
  if (icon.Sprite.empty()) return LogError("Not Item type : {}", reward ? EnumName(reward->Type) : "None");
  _button->SetIcon(std::move(icon));
  _button->SetActiveCount(false);
}

void ItemIconView::Initialize(const UserItemModel& model) { Initialize(model.Data); }

void ItemIconView::Initialize(const DataItem& data) {
  // This overload for a hero sets no number, so the caller has to.
  if (auto hero = CheckMemoryPiece(data)) return Initialize(*hero);
  _button->SetIcon(Icon::Of(data));
  SetCount(data.Count);
}

void ItemIconView::Initialize(const DataItem& data, int count) {
  if (auto hero = CheckMemoryPiece(data)) return Initialize(*hero, count);
  _button->SetIcon(Icon::Of(data));
  SetCount(count);
}

// Doesn't look for a hero: a memory piece gets its picture as an item here.
void ItemIconView::Initialize(const DataItem& data, int count, int minCount) {
  _button->SetIcon(Icon::Of(data));
  ShowRatio(count, minCount);
}

void ItemIconView::Initialize(const DataCharacterHero& data) {
  _button->SetIcon(Icon::PieceOf(*data.Master));
  SetEtcType(static_cast<int>(data.Rarity) - 1);
}

void ItemIconView::Initialize(const DataCharacterHero& data, int count) {
  Initialize(data);
  SetCount(count);
}

void ItemIconView::Initialize(const DataCharacterHero& data, int count, int maxCount) {
  Initialize(data);
  ShowRatio(count, maxCount);
}

void ItemIconView::Initialize(const DataCosmetic& data) {
  _button->SetIcon(Icon::Of(data));
  _button->SetActiveCount(false);
  // Variant 1 marks a profile image, 0 the other cosmetics.
  _button->SetEtc(data.Master && data.Master->Type == EnumName(E_ItemType::ProfileImage) ? 1 : 0);
}

void ItemIconView::Initialize(const DataHeroSkin& data) {
  _button->SetIcon(Icon::Of(data));
  _button->SetActiveCount(false);
}

void ItemIconView::Initialize(const DataReward& data) {
  _button->SetIcon(Icon::Of(data));
  // A reward of 5 to 5 shows its number; one of 1 to 5 passes 0, which hides it.
  SetCount(data.Master && data.Master->Min() == data.Master->Max() ? data.Count() : 0);
}

void ItemIconView::SetCount(int count) {
  _button->SetActiveCount(count > 0);
  _button->SetCount(static_cast<int64_t>(count));
}

void ItemIconView::SetCount(std::string count) {
  _button->SetActiveCount(true);
  _button->SetCount(std::move(count));
}

void ItemIconView::ShowRatio(int count, int needed) {
  // With 5 of 10 the 5 gets the style for a lack and the progress is 0.5; from 10 on the style
  // changes.
  SetCount(fmt::format("<style={}>{}</style>/{}", count < needed ? "ItemLack" : "ItemNoLack", count, needed));
  // Needing nothing counts as done, which also avoids dividing by zero.
  SetProgress(needed > 0 ? static_cast<float>(count) / static_cast<float>(needed) : 1);
}

void ItemIconView::SetProgress(float rate) {
  if (_progress) _progress->Set(rate);
}

void ItemIconView::SetEtcType(int etc) {
  if (_etcType) _etcType->Active(etc);
}

// The hero is found by the item's id, which its master row names as `PieceId`.
Shared<DataCharacterHero> ItemIconView::CheckMemoryPiece(const DataItem& dataItem) {
  if (dataItem.ItemType != E_ItemType::MemoryPiece || !dataItem.Master) return nullptr;
  auto hero = RevenantMaster::First<&RevenantMaster::PieceId>(dataItem.Master->id);
  return hero ? std::make_shared<DataCharacterHero>(hero) : nullptr;
}

}  // namespace Korvane

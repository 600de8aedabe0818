/*
 * Fills one popup with the details of many kinds of thing. The overloads for a concrete kind set
 * the texts, the buttons and the icon, add the held count where there is one, and end in the same
 * wait for the close. Those for a reward or a held item just pick out the thing and pass it on.
 */
#include "popups/items/popup_item_info.h"

#include "popups/items/popup_info_item_contents.h"
#include "popups/summons/popup_item_rate.h"
#include "ui/kit/popup_kit.h"
#include "userdata/account/user_data_model.h"
#include "userdata/heroes/hero_rewards.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupItemInfo);

namespace {

// Nothing for experience, which isn't held.
std::optional<int64_t> HeldAmountOf(E_ItemType type, int itemId) {
  if (type == E_ItemType::SeasonPassExp || type == E_ItemType::AccountExp) return std::nullopt;
  // These are looked up by type, the rest by id. An item without a model counts as 0, which is
  // still shown as an amount, unlike the missing value for experience.
  if (UserDataModel::IsCurrency(type) || type == E_ItemType::Elixir || type == E_ItemType::Invasion)
    return Ui::Held(type);
  auto held = UserItemUseCase().GetModel(itemId);
  return held ? held->Count : 0;
}

}  // namespace

std::string NameOfReward(const Reward& reward) {
  if (auto hero = RewardExtension::GetDataRevenant(reward)) return hero->Name();
  if (auto equip = RewardExtension::GetDataEquip(reward)) return equip->Name();
  auto item = RewardExtension::GetDataItem(reward);
  return item ? item->Name() : "";
}

Task<> PopupItemInfo::ShowAsync(DataItem item) {
  // Master can be missing, and then the item's own id serves for the buttons and the count.
  int id = item.Master ? item.Master->id : item.ItemId;
  SetTexts(item.Name(), item.Desc(), item.Location());
  SetButton(id);
  _icon->Initialize(item);
  // Comes after the icon's Initialize, because the count is written onto that same icon.
  SetHeldCount(HeldAmountOf(item.ItemType, id));
  return InitializeCommonParts();
}

Task<> PopupItemInfo::ShowAsync(DataReward data) {
  SetTexts(data.Name, data.Desc, data.Location);
  SetButton(data.Master->AssetId);
  _icon->Initialize(data);
  SetHeldCount(HeldAmountOf(data.Type, data.Master->AssetId));
  return InitializeCommonParts();
}

Task<> PopupItemInfo::ShowAsync(DataCosmetic cosmetic) {
  SetTexts(cosmetic.Name(), cosmetic.Desc(), cosmetic.Location());
  SetButton(cosmetic.CosmeticId);
  _icon->Initialize(cosmetic);
  // No held count is set for a cosmetic, nor for a skin below.
  return InitializeCommonParts();
}

Task<> PopupItemInfo::ShowAsync(Shared<DataCharacterHero> hero) {
  SetTexts(hero->Name(), hero->Desc(), "");
  SetButton(hero->Master->id);
  _icon->Initialize(*hero);
  // Counts the player's heroes with this id, so three of the same hero give 3.
  SetHeldCount(
      std::ranges::count(UserCharacterUseCase().GetAll(), hero->Master->id, &UserCharacterModel::HeroId));
  return InitializeCommonParts();
}

Task<> PopupItemInfo::ShowAsync(DataHeroSkin skin) {
  SetTexts(skin.Name(), skin.Desc(), "");
  SetButton(skin.SkinId);
  _icon->Initialize(skin);
  return InitializeCommonParts();
}

Task<> PopupItemInfo::ShowAsync(Shared<UserItemModel> model) { return ShowAsync(model->Data); }

Task<> PopupItemInfo::ShowAsync(Reward reward) {
  if (auto item = RewardExtension::GetDataItem(reward)) return ShowAsync(*item);
  if (auto hero = RewardExtension::GetDataRevenant(reward)) return ShowAsync(hero);
  if (auto cosmetic = RewardExtension::GetDataCosmetic(reward)) return ShowAsync(*cosmetic);
  // For other rewards the task is already finished, so a caller that awaits it goes on at once.
  return Task<>::FromResult();
}

void PopupItemInfo::SetTexts(std::string name, std::string desc, std::string location) {
  Ui::Text(_name, std::move(name));
  Ui::Text(_desc, std::move(desc));
  // Must come before the next use, which moves the text away and would leave nothing dependable to
  // test.
  Ui::ShowBlockOf(_location, !location.empty());
  Ui::Text(_location, std::move(location));
}

void PopupItemInfo::SetButton(int itemID) {
  auto use = ConsumableApplyMaster::GetOrDefault(itemID);
  // The table holds the type as text, so it is compared with the name of the enum value. Items
  // without a row there get no button.
  Ui::Show(_selectBtn, use && use->ApplyType == EnumName(ConsumeItemApplyType::SelectReward));
  OnTap(_selectBtn, this, [itemID] { return OpenPopupAsync<PopupInfoItemContents>(itemID); });
  for (auto& button : {_randomBtn, _rateInfoBtn}) OfferChances(button, itemID);
}

void PopupItemInfo::SetHeldCount(std::optional<int64_t> count) {
  // Tests whether there is a count, not whether it is above 0: a held 0 gets the full text, while
  // a missing one passes a plain 0.
  if (count)
    _icon->SetCount(Localize::Get("UI_COMMON_TXT_HAVE_ITEM_AMOUNT", {*count}));
  else
    _icon->SetCount(0);
}

}  // namespace Korvane

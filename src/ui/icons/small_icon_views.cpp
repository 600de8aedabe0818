/*
 * Fills the small parts around heroes and upgrades: rarity and weapon signs, a price button, a
 * named number and the list of materials. The signs return the task of their loading picture, with
 * overloads that lead from a hero to its master row. The material list keeps its rows between
 * calls and hands each visible one the number held and the number needed.
 */
#include "ui/icons/small_icon_views.h"

#include "common/sound/sound_extension.h"
#include "data/characters/data_character_hero.h"
#include "data/enums/constants.h"
#include "engine/templates/template.h"
#include "ui/extension/ui_extension.h"

namespace Korvane {

REGISTER_COMPONENT(RarityIconView);
REGISTER_COMPONENT(WeaponIconView);
REGISTER_COMPONENT(CoinButton);
REGISTER_COMPONENT(ItemTextView);
REGISTER_COMPONENT(UpgradeMaterialViewItem);
REGISTER_COMPONENT(UpgradeMaterialView);

Task<> RarityIconView::InitializeAsync(const DataCharacterHero& data) {
  return InitializeAsync(*data.Master);
}
Task<> RarityIconView::InitializeAsync(const RevenantMaster& master) {
  return UIExtension::LoadIconAsync(_icon, Icon::Rarity(master.Rarity));
}
Task<> RarityIconView::InitializeAsync(const EquipMaster& master) {
  return UIExtension::LoadIconAsync(_icon, Icon::Rarity(master.Rarity));
}

Task<> WeaponIconView::InitializeAsync(const DataCharacterHero& data) {
  return InitializeAsync(*data.Master);
}
Task<> WeaponIconView::InitializeAsync(const RevenantMaster& master) {
  return LoadAsync(Get<Image>(), Icon::WeaponOf(master));
}

Task<> WeaponIconView::LoadAsync(Ptr<Image> image, Icon icon) {
  co_await UIExtension::LoadIconAsync(image, std::move(icon));
  // The size comes from the loaded picture, so this has to follow the wait, after which the image
  // is checked again.
  if (_SetNative && image) image->SetNativeSize();
}

Stream<Unit> CoinButton::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch);
}

// With 50 held and 80 needed the price is a red 80, with 80 held a plain one. The button still
// works when coins are short; just zero for both turns it off and shows "-".
void CoinButton::Initialize(int64_t currentCoin, int needCoin) {
  bool isNothing = currentCoin == 0 && needCoin == 0;
  _button->interactable = !isNothing;
  _price->text = isNothing                 ? "-"
                 : currentCoin >= needCoin ? std::to_string(needCoin)
                                           : fmt::format("<color=#ff0000ff>{}</color>", needCoin);
}

Stream<Unit> ItemTextView::OnClick() const {
  return ButtonClickEventHelper::OnClickEvent(*_button, E_Se::Touch);
}

void ItemTextView::Initialize(std::string name, int count, bool isShowBg) {
  if (_bgObject) _bgObject->SetActive(isShowBg);
  UIExtension::Text(_name.Get(), std::move(name));
  UIExtension::Text(_count.Get(), count);
}

void UpgradeMaterialViewItem::Initialize(const DataItem& item, int needCount, int64_t currentCount) {
  UIExtension::LoadIcon(_icon.Get(), Icon::Of(item));
  UIExtension::Text(_text.Get(), item.Name());
  // Holding 3 of 5 gives a red 3 before "/5"; from 5 on the number is cyan.
  auto color = currentCount < needCount ? "#ff0000ff" : "#00ffffff";
  UIExtension::Text(_count.Get(), fmt::format("<color={}>{}</color>/{}", color, currentCount, needCount));
}

void UpgradeMaterialView::Initialize(const UserDataModel& userDataModel, const UserItemUseCase& itemUseCase,
                                     const UpgradeTable& upgradeTable, bool isShowCoin) {
  auto& needs = upgradeTable.NeedItems;
  // Rows are added when there are too few and never removed: after a table with three needs, one
  // with two hides the third row.
  while (_materialCaches.size() < needs.size())
    _materialCaches.push_back(InstantiateHidden(*_materialPrefab, _materialRoot.Get()));
  for (size_t i = 0; i < _materialCaches.size(); ++i) {
    auto& row = _materialCaches[i];
    // The index is checked first, as there may be more rows than needs.
    bool isCoin = i < needs.size() && needs[i].ItemId == Const::ITEM_ID_COIN;
    row->SetActive(i < needs.size() && (!isCoin || isShowCoin));
    // Rows beyond the needs are inactive by now, so `needs[i]` below stays in range.
    if (!row->ActiveSelf()) continue;
    auto held = itemUseCase.GetModel(needs[i].ItemId);
    // Coins are counted from `Gold`, other items from their model; an item without a model counts
    // as 0.
    int64_t count = isCoin ? userDataModel.Gold : held ? held->Count : 0;
    row->Need<UpgradeMaterialViewItem>().Initialize(needs[i], needs[i].Count, count);
  }
}

}  // namespace Korvane

/*
 * Each popup here fills its widgets from the data it is handed and then waits to be closed; none
 * of them returns an answer or buys anything. The ones that list rewards start from a reward group
 * id, which RewardMasterExtension expands into the entries to show. The filling comes before
 * ShowAndWaitAsync because the coroutine stays suspended there until the popup closes.
 */
#include "popups/shop/popup_shop_notices.h"

#include "data/characters/data_character_hero.h"

namespace Korvane {

REGISTER_COMPONENT(PopupStoreDetail);
REGISTER_COMPONENT(PopupSubscribe);
REGISTER_COMPONENT(PopupShopPackageInfo);
REGISTER_COMPONENT(PackageDetailPopup);
REGISTER_COMPONENT(MagazinePurchaseSuccessPopup);

Task<> PopupStoreDetail::ShowAsync(std::string localizeKey) {
  Ui::Localized(_desc, localizeKey);
  co_await ShowAndWaitAsync();
}

Task<> PopupSubscribe::ShowAsync(DataMembership membership) {
  Ui::Picture(_icon, ShopProducts::PictureAt(membership.ProductImage));
  Ui::Localized(_name, membership.ProductKeyName);
  Ui::Text(_subcribeDay, fmt::format("{} · {}", Localize::Get("UI_SHOP_TXT_0044"),
                                     Localize::Get("UI_SHOP_TXT_0046", {membership.RemainStep})));
  Ui::Rewards(_reward, RewardMasterExtension::ToRewardBases(membership.RewardGroupId));
  co_await ShowAndWaitAsync();
}

Task<> PopupShopPackageInfo::ShowAsync(ShopModelPtr shopModel) {
  SetDisableBackKey(true);
  Ui::Rewards(_reward, RewardMasterExtension::ToRewardBases(shopModel->Product->RewardGroupId));
  co_await ShowAndWaitAsync();
}

Task<> PackageDetailPopup::ShowAsync(DataReward data) {
  SetTitle(data.Name);
  Ui::Text(_desc, data.Desc);
  // A reward without a master row falls back to group 0 instead of dereferencing null.
  _rewardItems->Initialize(RewardMasterExtension::ToRewardBases(data.Master ? data.Master->GroupKey : 0),
                           nullptr, false, false);
  // Hooked up before the wait, as code after it would run only once the popup is closed.
  CloseOn(_button);
  co_await ShowAndWaitAsync();
}

Task<> MagazinePurchaseSuccessPopup::ShowAsync(Row<HeroSkinMaster> skinData,
                                               Shared<DataCharacterHero> dataCharacterHero) {
  Ui::Localized(_skinName, skinData->NameKey);
  Ui::Text(_characterName, dataCharacterHero->Name());
  CloseOn(_okButton);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane

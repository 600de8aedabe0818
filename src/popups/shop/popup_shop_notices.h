#pragma once

#include "data/equipment/data_membership.h"
#include "data/rewards/data_reward.h"
#include "master/hero_masters.h"
#include "popups/shop/shop_products.h"
#include "ui/icons/reward_items_view.h"
#include "ui/kit/popup_kit.h"

// Popups of the shop that only tell something.
namespace Korvane {

// The notice of a tab.
class PopupStoreDetail final : public PopupBase {
  COMPONENT(PopupStoreDetail, PopupBase)
  SETTINGS((Ptr<Label>, _desc))
 public:
  Task<> ShowAsync(std::string localizeKey);
};

// What a membership gives each day.
class PopupSubscribe final : public PopupBase {
  COMPONENT(PopupSubscribe, PopupBase)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _subcribeDay),
           (Ptr<RewardIconView>, _reward))
 public:
  Task<> ShowAsync(DataMembership membership);
};

// What a product holds.
class PopupShopPackageInfo final : public PopupBase {
  COMPONENT(PopupShopPackageInfo, PopupBase)
  SETTINGS((Ptr<RewardIconView>, _reward))
 public:
  Task<> ShowAsync(ShopModelPtr shopModel);
};

// A reward with all that comes in the same set.
class PackageDetailPopup final : public PopupBase {
  COMPONENT(PackageDetailPopup, PopupBase)
  SETTINGS((Ptr<Label>, _desc), (Ptr<RewardItemsView>, _rewardItems), (Ptr<UIButton>, _button))
 public:
  Task<> ShowAsync(DataReward data);
};

// After the purchase of a hero's skin.
class MagazinePurchaseSuccessPopup final : public PopupBase {
  COMPONENT(MagazinePurchaseSuccessPopup, PopupBase)
  SETTINGS((Ptr<Image>, _skinIcon), (Ptr<Label>, _characterName), (Ptr<Label>, _skinName),
           (Ptr<UIButton>, _okButton))
 public:
  Task<> ShowAsync(Row<HeroSkinMaster> skinData, Shared<DataCharacterHero> dataCharacterHero);
  Stream<Unit> OnClickBuy() const { return _okButton->OnClickEvent(); }
};

}  // namespace Korvane

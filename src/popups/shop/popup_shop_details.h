/*
 * A shared base fills in a shop product and waits on its buy button, and the derived sheets add
 * their contents and a ShowAsync with the arguments they need. The equipment sheet stands outside
 * this family, because it is given a piece of equipment and its terms instead of a shop product.
 */
#pragma once

#include "api/shop/shop_endpoints.h"
#include "data/rewards/reward_model.h"
#include "popups/shop/shop_products.h"
#include "ui/icons/small_icon_views.h"
#include "ui/kit/popup_kit.h"
#include "ui/status/ability_view.h"
#include "ui/status/equip_status_view.h"

// Sheets that show one product. They give true where the player wants it; who opens them buys.
namespace Korvane {

// Its methods are protected, so it is opened only through the ShowAsync of a derived sheet.
class PopupShopProductDetail : public PopupBase {
  COMPONENT_BASE(PopupShopProductDetail, PopupBase)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _desc), (Ptr<Label>, _limit),
           (Ptr<Label>, _period), (Ptr<UIBuyButton>, _buyButton))
 protected:
  // Fills texts and picture only; price and button belong to OfferAsync.
  void ShowProduct(const ShopProductPacket& product);
  // The product with its price, until the player has decided.
  Task<bool> OfferAsync(ShopModelPtr shopModel, std::shared_ptr<UserDataModel> user);
};

// Adds nothing of its own but the user, whom it takes from GetHeaderUserModel.
class PopupShopChargeDetail final : public PopupShopProductDetail {
  COMPONENT(PopupShopChargeDetail, PopupShopProductDetail)
 public:
  Task<bool> ShowAsync(ShopModelPtr shopBuyData);
};

// A line for each of a package's contents.
class ShopPackageDetailPopupListView final : public Component {
  COMPONENT(ShopPackageDetailPopupListView, Component)
  SETTINGS((Ptr<ItemTextView>, _itemTextView))
 public:
  // For equipment, the Count of a reward must hold its level. Without `allowClick` the lines get
  // no handler and open no details.
  void Initialize(const std::vector<RewardModel>& rewardModels, bool allowClick);
};

class PopupShopPackageDetail final : public PopupShopProductDetail {
  COMPONENT(PopupShopPackageDetail, PopupShopProductDetail)
  SETTINGS((Ptr<ShopPackageDetailPopupListView>, items))
 public:
  Task<bool> ShowAsync(ShopModelPtr shopBuyData);
};

// Only tells: it always gives false.
class PopupShopMembershipDetail final : public PopupShopProductDetail {
  COMPONENT(PopupShopMembershipDetail, PopupShopProductDetail)
  SETTINGS((Ptr<UITypeSetting>, _typeSetting),  // on sale, and running
           (Ptr<Label>, _subcribeDay))
 public:
  // Its RemainTime is in seconds.
  Task<bool> ShowAsync(Api::Model::Shop::ShopInfo shopinfo);
  // Shows the product's own picture and texts, where the other overload uses fixed ones.
  Task<bool> ShowAsync(ShopModelPtr shopBuyData);
};

// Shows all rewards of the product's group as icons above the common part.
class PopupShopCharacterRevenant final : public PopupShopProductDetail {
  COMPONENT(PopupShopCharacterRevenant, PopupShopProductDetail)
  SETTINGS((Ptr<RewardIconView>, _item))
 public:
  Task<bool> ShowAsync(ShopModelPtr shopModel, std::shared_ptr<UserDataModel> userDataModel);
};

class PopupShopCharacterGrowthPackageItem final : public Component {
  COMPONENT(PopupShopCharacterGrowthPackageItem, Component)
  SETTINGS((Ptr<Image>, _icon), (Ptr<Label>, _name), (Ptr<Label>, _count), (Ptr<Button>, _button))
 public:
  // The reward must be an item: its Id is looked up as one.
  void Initialize(const RewardModel& reward);
};

// Lists items only; equipment in the product is left out.
class PopupShopCharacterGrowthPackage final : public PopupShopProductDetail {
  COMPONENT(PopupShopCharacterGrowthPackage, PopupShopProductDetail)
  SETTINGS((Ptr<PopupShopCharacterGrowthPackageItem>, _packageItemBase))
 public:
  Task<bool> ShowAsync(ShopModelPtr shopModel, std::shared_ptr<UserDataModel> userDataModel);
};

class PopupShopEquipDetail final : public PopupBase {
  COMPONENT(PopupShopEquipDetail, PopupBase)
  SETTINGS((Ptr<EquipIconView>, _iconView), (Ptr<Label>, _name), (Ptr<Label>, _desc), (Ptr<Label>, _subDesc),
           (Ptr<Label>, _level), (Ptr<EquipStatusView>, _statusView), (Ptr<UIBuyButton>, _buyButton),
           (Ptr<UITypeSetting>, _typeSetting),  // it can be bought, and it can't
           (Ptr<Label>, _limit), (Ptr<Label>, _limitLevel), (Ptr<AbilityView>, _mainAbilityView))
 public:
  // What the caller has worked out about the sale. The sheet computes no price or limit itself.
  struct Terms {
    // Free makes Price irrelevant to whether it can be bought.
    E_ShopPayType PayType{};
    std::string CurrencyType;  // of a price in money
    // Below 0 it can't be bought unless it is free.
    int Price = 0, DiscountRate = 0, DiscountPrice = 0;
    // False disables the button whatever the price is.
    bool IsAvailable = true;
    // An empty LimitLevel hides its label. LimitCount shows only with a price above 0 that can be
    // paid here.
    std::string LimitCount, LimitLevel;  // finished texts
  };

  Task<bool> ShowAsync(Shared<UserEquipModel> equipModel, Terms terms);

 private:
  void ShowEquip(const UserEquipModel& equipModel);
  // Also wires the buy button, so it has to run before the popup waits.
  void ShowTerms(const Terms& terms);
};

}  // namespace Korvane

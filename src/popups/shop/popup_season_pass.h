#pragma once

#include "popups/shop/shop_products.h"
#include "ui/kit/popup_kit.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Korvane {

// The product sheet of the paid pass.
class PopupShopSeasonPassDetail final : public PopupBase {
  COMPONENT(PopupShopSeasonPassDetail, PopupBase)
  SETTINGS((Ptr<Label>, _seasonTitleText), (Ptr<Label>, _desc), (Ptr<Label>, _limit),
           (Ptr<UIBuyButton>, _buyButton), (Ptr<Object>, _objRule))  // the terms of a purchase for money
 public:
  // True where the player wants it. Without `bEnable` it is sold out.
  Task<bool> ShowAsync(UserSeasonPassInfoModel infoModel, ShopModelPtr shopModel, bool bEnable);
};

class SeasonPassOpenLevelPurchasePopup final : public PopupBase {
  COMPONENT(SeasonPassOpenLevelPurchasePopup, PopupBase)
  SETTINGS((Ptr<UIButton>, _buyButton), (Ptr<Label>, _price))
 public:
  // True where the player wants the level.
  Task<bool> ShowAsync(std::string price);
};

class SeasonPassPurchaseSuccessPopup final : public PopupBase {
  COMPONENT(SeasonPassPurchaseSuccessPopup, PopupBase)
  SETTINGS((Ptr<UIButton>, _button))
 public:
  Task<> ShowAsync();
};

}  // namespace Korvane

/*
 * Three popups around the season pass: its product sheet, the purchase of a level and the notice
 * of success. The first two give true only when they close through the buy button, and they buy
 * nothing themselves.
 */
#include "popups/shop/popup_season_pass.h"

namespace Korvane {

REGISTER_COMPONENT(PopupShopSeasonPassDetail);
REGISTER_COMPONENT(SeasonPassOpenLevelPurchasePopup);
REGISTER_COMPONENT(SeasonPassPurchaseSuccessPopup);

Task<bool> PopupShopSeasonPassDetail::ShowAsync(UserSeasonPassInfoModel infoModel, ShopModelPtr shopModel,
                                                bool bEnable) {
  SetTitle(Localize::Get(shopModel->Product->NameKey));
  Ui::Localized(_seasonTitleText, shopModel->Product->NameKey);
  Ui::Localized(_desc, shopModel->Product->DescKey);
  Ui::Countdown(_limit, infoModel.RemainTime,
                {.LeadKey = "UI_EVENT_TIMER_DESC", .EndedKey = "UI_SHOP_TIME_IS_UP"});
  Ui::Price(_buyButton, *shopModel->Product);
  Ui::Show(_objRule, shopModel->Product->PaymentType == GoodsType::IAP);
  _buyButton->SetSoldOut(!bEnable);
  // A sold out pass leaves the button unwired, so the sheet can be read but never confirmed.
  if (bEnable) CloseOn(_buyButton, Confirmed);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<bool> SeasonPassOpenLevelPurchasePopup::ShowAsync(std::string price) {
  Ui::Text(_price, std::move(price));
  CloseOn(_buyButton, Confirmed);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<> SeasonPassPurchaseSuccessPopup::ShowAsync() {
  // Closes without a result, as the caller is told nothing.
  CloseOn(_button);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane

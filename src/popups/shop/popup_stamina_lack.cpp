/*
 * Offers two ways to charge stamina and returns whether at least one charge succeeded while the
 * popup was open. Each tap checks its own daily count and passes its own hurdle, a watched advert
 * or an agreed price, before both paths meet in ChargeStamina. That sends the request, redraws
 * both buttons from the shared recovery and user models, and shows what was gained. A charge
 * doesn't close the popup, so another can follow.
 */
#include "popups/shop/popup_stamina_lack.h"

#include "api/shop/shop_use_cases.h"
#include "core/ads/ad_manager.h"
#include "popups/items/popup_item_get.h"
#include "popups/shop/shop_purchase.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupStaminaLack);

namespace {

constexpr auto staminaAdvert = "Charge Elixir";

}  // namespace

Task<bool> PopupStaminaLack::ShowAsync(std::shared_ptr<UserRecoveryModel> recoveryModel,
                                       std::shared_ptr<UserDataModel> userModel) {
  _recovery = std::move(recoveryModel);
  _user = std::move(userModel);
  // Loading starts with the popup, ahead of a tap on the advert button.
  AdManager::Instance().LoadAsync(staminaAdvert);
  SetInfoForAd();
  SetInfoForGem();
  OnTap(_adButton, this, &PopupStaminaLack::WatchAdvertAsync);
  OnTap(_buyButton, this, &PopupStaminaLack::PayGemsAsync);
  co_await ShowAndWaitAsync();
  co_return _isCharged;
}

void PopupStaminaLack::SetInfoForAd() {
  int left = _recovery->AdBuyRemainCountDayCur;
  _adButton->SetLack(left == 0);
  _adButton->SetLimit(
      Localize::Get("SYSTEM_POPUP_DAILY_WATCH_AD_COUNT", {left, _recovery->AdBuyCountDayMax}));
  _adButton->SetCount(_recovery->Master->BuyChargeValueAD);
  _adButton->SetSoldOut(left == 0);
}

void PopupStaminaLack::SetInfoForGem() {
  int left = _recovery->BuyRemainCountDayCur, price = _recovery->Master->Price;
  _buyButton->Initialize(GoodsType::Moonstone, price);
  // Lack covers both a used-up day and too few gems, while sold out below means only the former.
  // PayGemsAsync refuses only for the daily count, so a shortage of gems can still lead to the
  // exchange.
  _buyButton->SetLack(left == 0 || _user->FreeGem < price);
  _buyButton->SetLimit(
      Localize::Get("SYSTEM_POPUP_DAILY_RECOVERYCHARGE_TXT_REMAINCOUNT", {left, _recovery->BuyCountDayMax}));
  _buyButton->SetCount(_recovery->Master->BuyChargeValue);
  _buyButton->SetSoldOut(left == 0);
}

Task<> PopupStaminaLack::WatchAdvertAsync() {
  // Checked again at the tap, since charges made while the popup is open use up the count.
  if (_recovery->AdBuyRemainCountDayCur < 1) co_return Ui::ToastUsedUp("TOASTMSG_COMMON_NOMORE_BUY");
  auto backKey = HoldBackKey(*this);
  auto result = co_await AdManager::Instance().PlayAsync(staminaAdvert);
  // The back key is held only for the advert and is released before the result is handled. A
  // result that is neither failed nor rewarded ends without a message or a charge.
  backKey.Dispose();
  if (result == E_AdMobRewardType::Failed) Ui::Toast("SYSTEM_ERROR_NOT_COMPLETE_ADS");
  if (result == E_AdMobRewardType::Rewarded) co_await ChargeStamina(SpecificActionType::Ad);
}

Task<> PopupStaminaLack::PayGemsAsync() {
  if (_recovery->BuyRemainCountDayCur < 1) co_return Ui::ToastUsedUp("TOASTMSG_COMMON_NOMORE_BUY");
  if (co_await AgreeOnPriceAsync()) co_await ChargeStamina(SpecificActionType::Moonstone);
}

Task<bool> PopupStaminaLack::AgreeOnPriceAsync() {
  int price = _recovery->Master->Price;
  // With too few gems the answer of the exchange alone decides whether the charge goes on; the
  // usual price question is skipped.
  if (_user->FreeGem < price)
    co_return co_await Api::Shop::ExchangeForMissing(price, _user, &ShopPurchase::GoToShop);
  co_return co_await ShopPurchase::ShowBuyConfirmPopup(price);
}

Task<> PopupStaminaLack::ChargeStamina(SpecificActionType recoveryType) {
  auto gained = co_await Api::Shop::RecoveryBuy::UseCase::ConnectAsync(_recovery, _user, recoveryType);
  // The flag is left as it is, so a failure after an earlier charge still returns true.
  if (!gained) co_return;
  _isCharged = true;
  // The popup may have been closed during the request. Its buttons are then left alone, but the
  // gain is still shown.
  if (Alive()) {
    SetInfoForAd();
    SetInfoForGem();
  }
  co_await OpenPopupAsync<PopupItemGet>(std::vector{*gained});
}

}  // namespace Korvane

/*
 * Fills in the prices and stock of one summon from what SummonPrice::Of works out for the account,
 * and runs the countdown to the end of its sale.
 */
#include "scenes/summons/gacha_payment.h"

#include "data/enums/conversions.h"
#include "scenes/scene_kit.h"

namespace Korvane {

REGISTER_COMPONENT(GachaPayButtonInfo);
REGISTER_COMPONENT(GachaPaymentInfo);

void ShowSummonPrice(UIBuyButton& button, const SummonPrice& price) {
  if (price.Item) button.Initialize(price.Item, price.Amount);
  button.SetLack(price.IsLacking());
}

bool ShowSaleEnd(const Ptr<Label>& label, const SummonProduct& product) {
  // A label is reused from summon to summon, so a countdown of the one before must be stopped.
  if (product.SaleEnd)
    Ui::Countdown(label, *product.SaleEnd, {.EndedKey = "UI_EVENT_TIMER_CLOSE"});
  else
    Ui::StopCountdown(label);
  return product.SaleEnd.has_value();
}

void GachaPayButtonInfo::Update(const GachaModel& product, const UserDataModel& account) {
  // The free button has no price to show, and its kind stays as it was.
  if (_gachaCount == GachaPlayCount::playFree) return;
  auto price = SummonPrice::Of(product, _gachaCount, account);
  _gachaEnableType = price.Kind;
  ShowSummonPrice(*_button, price);
}

void GachaPaymentInfo::Update(const SummonProduct& product, const UserDataModel& account) {
  auto price = SummonPrice::Of(product, GachaPlayCount::play1, account);
  if (price.Item) Ui::Picture(_payType, Icon::Of(*price.Item));
  Ui::Text(_payCountText, ToKMB(price.Held, true, E_NUMBER_SUFFIX_TYPE::None));
  Ui::Show(_remainTimeObj, ShowSaleEnd(_remainTime, product));
}

}  // namespace Korvane

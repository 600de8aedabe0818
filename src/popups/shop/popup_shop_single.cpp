/*
 * Two popups work out how many units the player can afford within the purchase limit, give that
 * maximum to the count picker and return the choice without buying anything. Each change in the
 * picker updates the stored choice and the price on the button. The choice is returned only where
 * the popup closed with Confirmed; any other way of closing gives zero.
 */
#include "popups/shop/popup_shop_single.h"

namespace Korvane {

REGISTER_COMPONENT(PopupShopSingle);
REGISTER_COMPONENT(PopupShopMultyDetail);

namespace {

// Whole units the money covers, capped by what is left: 250 at 100 each with 5 left gives 2. The
// minimum is taken in 64 bits before the cast, so a large balance can't overflow the int. A price
// of zero or less gives 0 and never divides.
int MostFor(int64_t money, int unitPrice, int left) {
  return unitPrice > 0 ? static_cast<int>(std::min<int64_t>(money / unitPrice, left)) : 0;
}

}  // namespace

Task<int> PopupShopSingle::ShowAsync(ShopModelPtr shopModel, std::shared_ptr<UserDataModel> userDataModel) {
  auto& product = *shopModel->Product;
  // A MaxBuyCount of 0 means no limit, so INT_MAX leaves the money as the only bound.
  int left = product.MaxBuyCount != 0 ? ShopProducts::PurchasesLeft(product) : INT_MAX;
  int most = MostFor(userDataModel->GetCurrencyAmount(product.PaymentType), product.PriceToPay(), left);
  Ui::Picture(_icon, ShopProducts::PictureAt(product.ProductImage));
  Ui::Localized(_name, product.NameKey);
  Ui::ShowBlockOf(_buyLimit, product.MaxBuyCount != 0);
  Ui::Localized(_buyLimit, "UI_SHOP_TXT_0041", {left, product.MaxBuyCount});
  ShopProducts::ShowDeadline(_timeLimit, product);
  auto currency = _button->Initialize(product.PaymentType, product.PriceToPay());
  _button->SetLack(most < 1);
  ShowPicker(product, most);
  // The values are those from the opening of the popup. Where nothing can be bought, `left` tells
  // a shortage of currency from a used-up limit.
  OnTap(_button, this, [this, left, most, currency] {
    if (most > 0)
      Close(Confirmed);
    else if (left > 0 && currency)
      Ui::Toast("UI_SHOP_TXT_0085", {currency->Name()});
    else
      Ui::Toast("TOASTMSG_COMMON_NOMORE_BUY");
  });
  co_return co_await ShowAndWaitAsync() == Confirmed ? _chosen : 0;
}

void PopupShopSingle::ShowPicker(const ShopProductPacket& product, int most) {
  Ui::Text(_count, _chosen);
  _multipleBuyView->Initialize(most, "", false, _chosen);
  // The button already shows the price of one, which matches the initial _chosen, so this has to
  // run only on changes.
  auto choose = [this, unitPrice = product.PriceToPay()](int count) {
    _chosen = count;
    Ui::Text(_count, count);
    _button->SetNeed(count * unitPrice, "");
    if (count == 0) _button->SetNeedText(0, "0");  // none isn't free
  };
  _multipleBuyView->OnChange().Subscribe(choose).AddTo(*this);
}

Task<PopupShopMultyDetail::Order> PopupShopMultyDetail::ShowAsync(DataItem dataItem, int64_t currentMoney,
                                                                  DataItem needMoneyItem, int needMoney,
                                                                  int currentBuyCount, int limitBuyCount) {
  Ui::Picture(_icon, Icon::Of(dataItem));
  Ui::Text(_name, dataItem.Name());
  Ui::Text(_desc, dataItem.Desc());
  Ui::Localized(_limit, "UI_SHOP_TXT_PACKAGE_BUY_LIMIT_PER_DAY_3", {currentBuyCount, limitBuyCount});
  _buyButton->Initialize(needMoneyItem.Master, needMoney);
  auto choose = [this, needMoney, currentMoney](int count) {
    _order = {int64_t{count} * needMoney, count};
    _buyButton->SetNeed(count * needMoney, "");
    if (count == 0) _buyButton->SetNeedText(0, "0");
    _buyButton->SetLack(currentMoney < _order.TotalPrice);
  };
  _multipleBuyView->Initialize(MostFor(currentMoney, needMoney, currentBuyCount),
                               Localize::Get("UI_COMMON_TXT_BUY_COUNT"), false, 1);
  _multipleBuyView->OnChange().Subscribe(choose).AddTo(*this);
  // Run once by hand, so that an untouched picker still yields an order for one. That holds even
  // where the maximum is 0: with 50 in hand and a price of 100 the order is 100 for 1.
  choose(1);
  _buyButton->SetSoldOut(currentBuyCount < 1);
  // With none left the button gets no handler that confirms; too little money alone doesn't
  // prevent it.
  if (currentBuyCount > 0) CloseOn(_buyButton, Confirmed);
  co_return co_await ShowAndWaitAsync() == Confirmed ? _order : Order();
}

}  // namespace Korvane

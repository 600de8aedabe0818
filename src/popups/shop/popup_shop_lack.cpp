/*
 * Shows a question with the two balances that matter to it, and gives true only when the confirm
 * button closes the popup.
 */
#include "popups/shop/popup_shop_lack.h"

#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupShopLack);

namespace {

void ShowBalance(const Ptr<Image>& image, const Ptr<Label>& label, GoodsType currency, int64_t amount) {
  // Without an item row the picture stays as it is, but the amount is still written.
  if (auto item = ItemMaster::OfType(EnumName(currency))) Ui::Picture(image, Icon::Item(item->Icon));
  Ui::Text(label, std::to_string(amount));
}

}  // namespace

Task<bool> PopupShopLack::ShowAsync(std::string msg, int64_t freeGem, int64_t payGem) {
  Ui::Text(_askChangeText, std::move(msg));
  ShowBalance(_freeImg, _freeCountText, GoodsType::Moonstone, freeGem);
  ShowBalance(_payImg, _payCountText, GoodsType::Onyx, payGem);
  CloseOn(_confirmBtn, Confirmed);
  // Closes without Confirmed, which counts as a no.
  CloseOn(_exitBtn);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

}  // namespace Korvane

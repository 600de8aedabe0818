/*
 * Previews a trade between two items and returns the picked count along with whether it was
 * confirmed. The picker drives the display: each change stores the count, and ShowCounts then
 * works out both balances and whether the confirm button can be pressed. The items are only read
 * here, so the balances shown are what the trade would leave.
 */
#include "popups/shop/popup_shop_trade.h"

#include "ui/buttons/ui_btn_utility.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupShopTrade);

Task<PopupShopTrade::Answer> PopupShopTrade::ShowAsync(DataItem sourceData, DataItem destData,
                                                       int exChangeRate) {
  for (auto& image : {_sourceItemIconImage, _sourceHaveItemIconImage})
    Ui::Picture(image, Icon::Of(sourceData));
  for (auto& image : {_destItemIconImage, _destHaveItemIconImage}) Ui::Picture(image, Icon::Of(destData));
  Ui::Text(_sourceItemNameText, sourceData.Name());
  Ui::Text(_destItemNameText, destData.Name());
  Ui::Localized(_tradeRateText, "POPUP_SHOPTRADE_EXCHANGE_TXT", {exChangeRate});
  Ui::Localized(_descText, "UI_SHOP_POPUP_TXT_TICKET_DESC", {exChangeRate});

  auto choose = [=, this](int count) {
    _selectItemCount = count;
    ShowCounts(sourceData, destData, exChangeRate);
  };
  // Subscribed before Initialize, so a change raised while the picker is set up would reach
  // `choose` too; nothing else calls it.
  _multipleBuyView->OnChange().Subscribe(choose).AddTo(*this);
  // This bounds what is gained, not what is paid: 25 held at a rate of 10 allows 2. A rate of zero
  // or less allows none.
  int most = exChangeRate > 0 ? sourceData.Count / exChangeRate : 0;
  _multipleBuyView->Initialize(most, Localize::Get("UI_SHOP_TXT_0051"), false, 1);

  CloseOn(_confirmBtn, Confirmed);
  bool isConfirmed = co_await ShowAndWaitAsync() == Confirmed;
  // The count is filled in without confirmation as well, so the flag has to be checked first.
  co_return Answer{isConfirmed, _selectItemCount};
}

void PopupShopTrade::ShowCounts(const DataItem& source, const DataItem& dest, int rate) {
  // Both are 64 bits wide, so the product is too. Picking 3 at a rate of 10 with 50 held shows -30
  // and 20 remaining.
  int64_t gained = _selectItemCount, paid = gained * rate;
  Ui::Text(_sourceItemCount,
           fmt::format("<size=25><#D2292D>(-{})</color></size> {}", paid, source.Count - paid));
  Ui::Text(_destItemCount,
           fmt::format("<size=25><#65CA36>(+{})</color></size> {}", gained, dest.Count + gained));

  // Where not even one can be paid, confirming none lets the opener offer a way to more.
  bool canConfirm = gained > 0 || source.Count < rate;
  // At a rate of 10, a count of 0 can be confirmed with 7 held but not with 25.
  _confirmBtn->interactable = canConfirm;
  if (auto* looks = _confirmBtn->Get<UIBtnUtility>())
    looks->SetButtonType(canConfirm ? E_ButtonType::Enable : E_ButtonType::Disable);
}

}  // namespace Korvane

#pragma once

#include "common/navigation/open_popup.h"
#include "engine/ui/image.h"
#include "ui/utility/multiple_buy_view.h"

namespace Korvane {

// Asks how many of one item the player wants for another, at a fixed rate. Whoever opens it makes the trade.
class PopupShopTrade final : public PopupBase, public IPopupShopTrade {
  COMPONENT(PopupShopTrade, PopupBase)
  SETTINGS((Ptr<Button>, _confirmBtn), (Ptr<Image>, _sourceItemIconImage), (Ptr<Label>, _sourceItemNameText),
           (Ptr<Image>, _sourceHaveItemIconImage), (Ptr<Label>, _sourceItemCount),
           (Ptr<Image>, _destItemIconImage), (Ptr<Label>, _destItemNameText),
           (Ptr<Image>, _destHaveItemIconImage), (Ptr<Label>, _destItemCount),
           (Ptr<MultipleBuyView>, _multipleBuyView), (Ptr<Label>, _tradeRateText), (Ptr<Label>, _descText))
 public:
  Task<Answer> ShowAsync(DataItem sourceData, DataItem destData, int exChangeRate) override;

 private:
  void ShowCounts(const DataItem& source, const DataItem& dest, int rate);

  int _selectItemCount = 0;
};

}  // namespace Korvane

#pragma once

#include "scenes/summons/summon_product.h"
#include "ui/buttons/ui_button.h"

namespace Korvane {

// Shows what a summon costs, in red where the player has less.
void ShowSummonPrice(UIBuyButton& button, const SummonPrice& price);
// Counts down to the end of its sale. False where it has none.
bool ShowSaleEnd(const Ptr<Label>& label, const SummonProduct& product);

// The button for one summon, for ten, or for the free one.
class GachaPayButtonInfo final : public Component {
  COMPONENT(GachaPayButtonInfo, Component)
  SETTINGS((Ptr<UIBuyButton>, _button), (GachaPlayCount, _gachaCount, GachaPlayCount::play1))
 public:
  void Update(const GachaModel& product, const UserDataModel& account);
  GachaEnableType Enable() const { return _gachaEnableType; }
  GachaPlayCount PlayCount() const { return _gachaCount; }

 private:
  GachaEnableType _gachaEnableType = GachaEnableType::MoonStone;
};

// How much the player has of what a summon takes, how long it is on sale, and the ways to its rules.
class GachaPaymentInfo final : public Component {
  COMPONENT(GachaPaymentInfo, Component)
  SETTINGS((Ptr<Button>, _rateBtn), (Ptr<Button>, _guideBtn), (Ptr<Image>, _payType),
           (Ptr<Label>, _payCountText), (Ptr<Label>, _remainTime), (Ptr<Object>, _remainTimeObj))
 public:
  void Update(const SummonProduct& product, const UserDataModel& account);
};

}  // namespace Korvane

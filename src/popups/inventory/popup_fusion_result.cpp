/*
 * Fills two popups about fused equipment, one with detail panels and one with a piece and its
 * returned items, and then waits until they are closed.
 */
#include "popups/inventory/popup_fusion_result.h"

#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupFusionEquipSummary);
REGISTER_COMPONENT(PopupFusionResult);

Task<> PopupFusionEquipSummary::ShowAsync(HeldEquips equipModels) {
  Ui::FillSlots(_equipDetailInfoViews, equipModels, [](EquipDetailInfoView& panel, const HeldEquip& piece) {
    panel.InitializeForInfo(piece->DataEquip).Forget();
    panel.UpdateEquippedCharacterIcon(piece->Uid);
  });
  co_await ShowAndWaitAsync();
}

Task<> PopupFusionResult::ShowAsync(HeldEquip target, std::vector<Reward> returnItems) {
  _targetEquip->Initialize(target->DataEquip);
  std::vector<DataItem> refunds;
  // Rewards that yield no data item are left out: of three with one such, two remain. `_empty`
  // goes by this list, so it also shows when `returnItems` held nothing but those.
  for (auto& reward : returnItems)
    if (auto item = RewardExtension::GetDataItem(reward)) refunds.push_back(*item);
  Ui::FillSlots(_returnEquips, refunds, [this](ItemIconView& icon, const DataItem& item) {
    icon.Initialize(item);
    OnTap(icon, this, [item] { return Ui::ShowDetailAsync(item); });
  });
  Ui::Show(_empty, refunds.empty());
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane

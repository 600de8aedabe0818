/*
 * Shows an icon for each reward that a box holds and waits until the popup is closed.
 */
#include "popups/items/popup_info_item_contents.h"

#include "ui/kit/popup_kit.h"

namespace Korvane {

REGISTER_COMPONENT(PopupInfoItemContentsView);
REGISTER_COMPONENT(PopupInfoItemContents);

void PopupInfoItemContentsView::Initialize(int itemID) {
  // Needs a row for the item. PopupItemInfo shows its button to this popup only where there is
  // one.
  SetList(RewardMasterExtension::ToRewardBases(ConsumableApplyMaster::Get(itemID)->ApplyValue));
}

void PopupInfoItemContentsView::SetList(const std::vector<Reward>& rateDatas) {
  Ui::FillCopies(_rewardBase, rateDatas, [](RewardIconView& slot, const Reward& reward) {
    slot.Initialize(reward, reward->Type == RewardType::Revenant ? RewardTap::Nothing : RewardTap::Detail);
  });
}

Task<> PopupInfoItemContents::ShowAsync(int itemID) {
  _view->Initialize(itemID);
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane

/*
 * Lists the collected items with their rewards. ShowAsync makes one copy of the template row for
 * each slot, fills them all, and then waits until the popup closes.
 */
#include "popups/events/popup_collect_reward_list.h"

namespace Korvane {

REGISTER_COMPONENT(PopupCollectRewardListItem);
REGISTER_COMPONENT(PopupCollectRewardList);

void PopupCollectRewardListItem::Initialize(const EventCollectMaster& slot) {
  DataItem item(slot.CollectItemID, 1);
  Ui::Picture(_itemIcon, Icon::Of(item));
  Ui::Text(_itemName, item.Name());
  auto rewards = RewardMasterExtension::ToRewardBases(slot.RewardGroupKey);
  // A row has space for one reward, so later ones of the group are not shown. For an empty group
  // null is passed, since front() on an empty vector is undefined.
  _reward->Initialize(rewards.empty() ? nullptr : rewards.front());
}

Task<> PopupCollectRewardList::ShowAsync(std::vector<Row<EventCollectMaster>> slots) {
  Ui::FillCopies(_row, slots,
                 [](PopupCollectRewardListItem& row, const auto& slot) { row.Initialize(*slot); });
  co_await ShowAndWaitAsync();
}

}  // namespace Korvane

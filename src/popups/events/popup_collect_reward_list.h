#pragma once

#include "master/event_masters.h"
#include "ui/kit/popup_kit.h"

namespace Korvane {

class PopupCollectRewardListItem final : public Component {
  COMPONENT(PopupCollectRewardListItem, Component)
  SETTINGS((Ptr<Image>, _itemIcon), (Ptr<Label>, _itemName), (Ptr<RewardIconView>, _reward))
 public:
  void Initialize(const EventCollectMaster& slot);
};

// What each item of the collection pays.
class PopupCollectRewardList final : public PopupBase {
  COMPONENT(PopupCollectRewardList, PopupBase)
  SETTINGS((Ptr<PopupCollectRewardListItem>, _row))  // copied for each slot
 public:
  Task<> ShowAsync(std::vector<Row<EventCollectMaster>> slots);
};

}  // namespace Korvane

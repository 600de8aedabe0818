#pragma once

#include "framework/presentation/popup/popup_base.h"
#include "ui/kit/rewards.h"

namespace Korvane {

class PopupInfoItemContentsView final : public Component {
  COMPONENT(PopupInfoItemContentsView, Component)
  SETTINGS((Ptr<RewardIconView>, _rewardBase))  // copied for each
 public:
  void Initialize(int itemID);
  void SetList(const std::vector<Reward>& rateDatas);
};

// All that a box lets the player choose from.
class PopupInfoItemContents final : public PopupBase {
  COMPONENT(PopupInfoItemContents, PopupBase)
  SETTINGS((Ptr<PopupInfoItemContentsView>, _view))
 public:
  Task<> ShowAsync(int itemID);
};

}  // namespace Korvane

#pragma once

#include "engine/anim/animator.h"
#include "framework/presentation/popup/popup_base.h"
#include "ui/kit/rewards.h"

namespace Korvane {

// One slot. A tap on an item or a piece of equipment tells about it.
class PopupSummonResultItem final : public RewardIconView {
  COMPONENT(PopupSummonResultItem, RewardIconView)
};

// Deals out what a summon of one or ten has given.
class PopupSummonResult final : public PopupBase {
  COMPONENT(PopupSummonResult, PopupBase)
  SETTINGS((Ptr<Animator>, _animator), (std::vector<Ptr<PopupSummonResultItem>>, _resultItems),
           (Ptr<Label>, _oneItemName), (Ptr<Button>, _skipBtn))
 public:
  Task<bool> ShowAsync(std::vector<Reward> rewards);

 private:
  void InitializePopup(const std::vector<Reward>& placed);
};

}  // namespace Korvane

#pragma once

#include "ui/kit/popup_kit.h"

namespace Korvane {

// The boxes that open as the day's or the week's missions are claimed, over a bar.
class PopupMissionRewardView final : public Component {
  COMPONENT(PopupMissionRewardView, Component)
  SETTINGS((Ptr<Slider>, _slider),
           (std::vector<Ptr<UIButton>>, _rewardBox),  // with three looks: not reached, to be claimed, claimed
           (Ptr<Label>, _countText))
 public:
  // The box to be claimed, counted from 0. Boxes open in order, so a tap on any reached one means the first.
  Subject<uint8_t> OnClick;

  void Initialize(E_MissionRepeatType missionRepeat, int targetId);
  // How full the bar is, from 0 to 1: each box has an equal part of it.
  static float FillOf(const std::vector<int>& thresholds, int done);
};

}  // namespace Korvane

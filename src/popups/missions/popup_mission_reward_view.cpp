/*
 * Shows a reward track: a row of boxes, a bar over them and a count of claimed missions.
 * Initialize compares the number of claimed missions with each box's threshold, and the number of
 * boxes already taken with its index, to find the box's state. A tap on a box that can be claimed
 * is published for the owner, who makes the claim and calls Initialize again.
 */
#include "popups/missions/popup_mission_reward_view.h"

#include "data/rewards/data_reward.h"
#include "userdata/missions/mission_model.h"

namespace Korvane {

REGISTER_COMPONENT(PopupMissionRewardView);

// Thresholds must rise from above 0. With 2, 4 and 8 and 5 done, the parts are 1 + 1 + 1/4, so the
// bar stands at 2.25 / 3 = 0.75.
float PopupMissionRewardView::FillOf(const std::vector<int>& thresholds, int done) {
  float parts = 0;
  for (int previous = 0; int threshold : thresholds) {
    if (done >= threshold)
      parts += 1;
    else if (done >= previous)
      parts += static_cast<float>(done - previous) / static_cast<float>(threshold - previous);
    previous = threshold;
  }
  return thresholds.empty() ? 0 : parts / static_cast<float>(thresholds.size());
}

void PopupMissionRewardView::Initialize(E_MissionRepeatType missionRepeat, int targetId) {
  constexpr int notReached = 0, toClaim = 1, claimed = 2;
  MissionUseCase missions;
  uint8_t received = missions.Get(missionRepeat);
  int done = static_cast<int>(missions.GetRewardedMissionList(MissionType::Mission, targetId).size());
  auto rows =
      MissionClearStackRewardMaster::Where<&MissionClearStackRewardMaster::Type>(EnumName(missionRepeat));

  std::vector<int> thresholds;
  Ui::FillSlots(_rewardBox, rows, [&](UIButton& box, auto& row, int index) {
    // With one box received, 5 done and thresholds 2, 4 and 8, the boxes are claimed, to be
    // claimed and not reached.
    int state = index < received ? claimed : done >= row->ClearStackCount ? toClaim : notReached;
    DataReward reward(RewardMaster::First<&RewardMaster::GroupKey>(row->RewardGroupKey));
    box.SetIcon(Icon::Of(reward));
    box.SetCount(reward.Count());
    box.SetName(std::to_string(row->ClearStackCount));
    box.SetRedDot(state == toClaim);
    box.SetButtonType(state);
    OnTap(box, this, [this, state, received] {
      if (state == toClaim) OnClick.Publish(received);
    });
    thresholds.push_back(row->ClearStackCount);
  });
  // Has to follow FillSlots, whose callback collects the thresholds.
  _slider->SetSilently(FillOf(thresholds, done));
  Ui::Text(_countText, fmt::format("{} / {}", done,
                                   missions.GetAllWithMissionType(MissionType::Mission, targetId).size()));
}

}  // namespace Korvane

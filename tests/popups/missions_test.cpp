/*
 * Checks how far progress fills a bar that gives each box the same length, however far apart their
 * thresholds lie.
 */
#include <gtest/gtest.h>

#include "popups/missions/popup_mission_reward_view.h"

namespace Korvane {
namespace {

TEST(MissionTrackTest, EachBoxHasAnEqualPartOfTheBar) {
  struct Case {
    std::vector<int> thresholds;
    int done;
    float fill;
  };
  // For {2, 10} at 4, one half is full and 2 of the 8 steps to 10 fill a quarter of the other: 0.5
  // + 0.125.
  const Case cases[] = {
      {{}, 4, 0},           {{2, 10}, 0, 0},  {{2, 10}, 1, 0.25f}, {{2, 10}, 2, 0.5f},
      {{2, 10}, 4, 0.625f}, {{2, 10}, 11, 1}, {{4, 4}, 2, 0.25f},  {{4, 4}, 4, 1},
  };
  for (auto& [thresholds, done, fill] : cases)
    EXPECT_FLOAT_EQ(PopupMissionRewardView::FillOf(thresholds, done), fill) << done;
}

}  // namespace
}  // namespace Korvane

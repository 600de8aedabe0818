#pragma once

#include "data/rewards/reward_extension.h"
#include "master/reward_masters.h"

namespace Korvane {

// What stands for a set of rewards on a board: its first. Null for a set without any.
inline Reward ShownRewardOf(int groupKey) {
  return RewardMasterExtension::ToRewardBase(RewardMaster::First<&RewardMaster::GroupKey>(groupKey));
}

}  // namespace Korvane

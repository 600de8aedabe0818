#pragma once

#include "data/rewards/reward_base.h"
#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

inline bool IsForLevelUp(const Reward& reward) { return reward->CauseType == CauseType::AccountLevelup; }

// Where some of these rewards are for a new level of the account, reports it and shows them.
Task<> CelebrateLevelUpAsync(int levelBefore, int level, std::vector<Reward> rewards);

}  // namespace Korvane

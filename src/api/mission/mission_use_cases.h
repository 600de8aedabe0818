#pragma once

#include "api/common/reward_intake.h"
#include "api/mission/mission_endpoints.h"

// Rewards are what was credited, to be shown; nothing where the request's ErrorHandler took the error.
namespace Api::Mission {

namespace Info {
struct UseCase {
  // The daily and the weekly missions.
  static Task<> ConnectAsync();
};
}  // namespace Info

namespace Reward {
struct UseCase {
  // The missions themselves are read anew by their own calls.
  static Task<std::optional<RewardList>> ConnectAsync(std::vector<int> missionIds);
};
}  // namespace Reward

namespace StackReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(E_MissionRepeatType track, uint8_t step,
                                                      AccountPtr account);
};
}  // namespace StackReward

namespace ClaimStoryReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int storyId, AccountPtr account);
};
}  // namespace ClaimStoryReward

namespace ClaimEventStoryReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int storyId, AccountPtr account);
};
}  // namespace ClaimEventStoryReward

}  // namespace Api::Mission

namespace Api::MissionType::Info {
struct UseCase {
  // All missions of one type.
  static Task<> ConnectAsync(Korvane::MissionType type);
};
}  // namespace Api::MissionType::Info

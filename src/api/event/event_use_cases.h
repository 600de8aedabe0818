#pragma once

#include "api/common/reward_intake.h"
#include "api/event/event_endpoints.h"

// Rewards are what was credited, to be shown; nothing where the request's ErrorHandler took the error.
namespace Api::Event {

namespace SeasonPassReward {
struct UseCase {
  // The caller marks the level as claimed.
  static Task<std::optional<RewardList>> ConnectAsync(int seasonPassId, int level, bool isPaidReward);
};
}  // namespace SeasonPassReward

namespace SeasonPassRepeatReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int seasonPassId);
};
}  // namespace SeasonPassRepeatReward

namespace SeasonPassLevelPaidOpen {
struct UseCase {
  // One more level, for moonstones. False where the request's ErrorHandler took the error.
  static Task<bool> ConnectAsync(int seasonPassId, AccountPtr account);
};
}  // namespace SeasonPassLevelPaidOpen

namespace GetAttendanceReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int attendanceId, int step);
};
}  // namespace GetAttendanceReward

}  // namespace Api::Event

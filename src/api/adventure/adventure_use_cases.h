#pragma once

#include "api/adventure/adventure_endpoints.h"
#include "api/common/reward_intake.h"

// Rewards are what was credited, to be shown; nothing where there were none.
namespace Api::Adventure {

namespace GetAdventureReward {
struct UseCase {
  // What has gathered until now.
  static Task<std::optional<RewardList>> ConnectAsync(AccountPtr account,
                                                      std::shared_ptr<UserRecoveryModel> elixir);
};
}  // namespace GetAdventureReward

namespace GetAdventureQuicklyReward {
// How the adventure's popup claims.
ENUM(E_AdventureRewardType, TimeReward = 1, QuickRewardLimitStamina, QuickRewardLimitAd);
struct UseCase {
  // What some hours would gather, for elixir or an advert.
  static Task<std::optional<RewardList>> ConnectAsync(SpecificActionType type, AccountPtr account,
                                                      std::shared_ptr<UserRecoveryModel> elixir);
};
}  // namespace GetAdventureQuicklyReward

}  // namespace Api::Adventure

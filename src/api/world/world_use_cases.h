#pragma once

#include "api/battle/battle_report.h"
#include "api/world/world_endpoints.h"
#include "userdata/heroes/user_character_use_case.h"
#include "userdata/seasons/user_season_model.h"

// Results are null or nothing where the request's ErrorHandler took the error.
namespace Api::World {

namespace WorldSweep {
struct UseCase {
  // Clears a world at once, and sends these two heroes there, or none where one of them is missing.
  static Task<std::shared_ptr<Battle::ClearRoom::Reward>> ConnectAsync(
      int worldId, std::vector<Shared<UserCharacterModel>> heroes, AccountPtr account,
      std::shared_ptr<UserRecoveryModel> recovery);
};
}  // namespace WorldSweep

namespace GetSeasons {
struct UseCase {
  // Returns the season of the tower, null where there is none.
  static Task<std::shared_ptr<UserSeasonModel>> ConnectAsync(AccountPtr account = nullptr,
                                                             bool isInBackground = false);
};
}  // namespace GetSeasons

namespace GetClearWorldInfo {
struct UseCase {
  static Task<> ConnectAsync();
};
}  // namespace GetClearWorldInfo

namespace GetChallengeCount {
struct UseCase {
  // Today's entries; without an account, into the header's. Returns the model.
  static Task<AccountPtr> ConnectAsync(AccountPtr account = nullptr);
};
}  // namespace GetChallengeCount

namespace ClaimGloomriftGainStarReward {
struct UseCase {
  static Task<std::optional<RewardList>> ConnectAsync(int groupId, uint8_t step, AccountPtr account);
};
}  // namespace ClaimGloomriftGainStarReward

}  // namespace Api::World

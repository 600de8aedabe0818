/*
 * Claims season pass and attendance rewards, and opens a pass level. Each method sends its request
 * and gives up on a missing reply before anything is stored. The claims pass their rewards through
 * ProcessIncomingItems and return its result, while the paid level updates the pass and the
 * account instead.
 */
#include "api/event/event_use_cases.h"

#include "api/common/reply_steps.h"
#include "userdata/state/game_data_manager.h"

namespace Api::Event {

Task<std::optional<RewardList>> SeasonPassReward::UseCase::ConnectAsync(int seasonPassId, int level,
                                                                        bool isPaidReward) {
  auto response =
      co_await Request{.SeasonPassId = seasonPassId, .Level = level, .IsPaid = isPaidReward}.ConnectAsync();
  if (!response) co_return std::nullopt;
  co_return Common::UseCase::ProcessIncomingItems(response->Rewards);
}

Task<std::optional<RewardList>> SeasonPassRepeatReward::UseCase::ConnectAsync(int seasonPassId) {
  auto response = co_await Request{.SeasonPassId = seasonPassId}.ConnectAsync();
  if (!response) co_return std::nullopt;
  co_return Common::UseCase::ProcessIncomingItems(response->Rewards);
}

Task<bool> SeasonPassLevelPaidOpen::UseCase::ConnectAsync(int seasonPassId, AccountPtr account) {
  auto response = co_await Request{.SeasonPassId = seasonPassId}.ConnectAsync();
  if (!response) co_return false;
  // The pass is optional in the reply; the account is updated with or without it.
  if (response->SeasonPass) StoreSeasonPass(*response->SeasonPass);
  StoreAccount(*account, response->GoodsBag);
  co_return true;
}

Task<std::optional<RewardList>> GetAttendanceReward::UseCase::ConnectAsync(int attendanceId, int step) {
  auto response =
      co_await Request{.AttendanceID = attendanceId, .Step = static_cast<int16_t>(step)}.ConnectAsync();
  if (!response) co_return std::nullopt;
  // A book that isn't held is skipped, but its rewards are still credited. The step comes from the
  // reply, not from the argument.
  if (auto* book = GameDataManager::Instance().FindAttendance(response->AttendanceID)) {
    book->IsReceived = true;
    book->NowStep = response->Step;
  }
  co_return Common::UseCase::ProcessIncomingItems(response->Rewards);
}

}  // namespace Api::Event

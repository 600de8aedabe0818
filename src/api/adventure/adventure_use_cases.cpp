/*
 * Claims the two kinds of adventure reward: each use case sends its request, credits what the
 * reply lists and returns the credited rewards. A missing reply and a reply without rewards both
 * come back as nullopt.
 */
#include "api/adventure/adventure_use_cases.h"

#include "api/common/reply_steps.h"

namespace Api::Adventure {

Task<std::optional<RewardList>> GetAdventureReward::UseCase::ConnectAsync(
    AccountPtr account, std::shared_ptr<UserRecoveryModel> elixir) {
  auto response = co_await Request().ConnectAsync();
  if (!response || response->RewardData.empty()) co_return std::nullopt;
  co_return Common::UseCase::ProcessIncomingItems(response->RewardData, account, elixir);
}

Task<std::optional<RewardList>> GetAdventureQuicklyReward::UseCase::ConnectAsync(
    SpecificActionType type, AccountPtr account, std::shared_ptr<UserRecoveryModel> elixir) {
  Request request;
  request.ActionType = type;
  request.IsAcrossDays = type == SpecificActionType::Ad;
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;
  StoreTicket(response->Stamina, elixir);
  // The counts live in the adventure record, so an account without one gets an empty record first.
  if (!account->Adventure) account->UpdateAdventure(std::make_shared<DataAdventure>());
  account->Adventure->QuickAd = response->RemainCountByAd;
  account->Adventure->QuickStamina = response->RemainCountByStamina;
  UserDataUseCase().Update(*account);
  // Tested only after ticket and counts are stored, so a claim without rewards still updates them.
  if (response->RewardData.empty()) co_return std::nullopt;
  co_return Common::UseCase::ProcessIncomingItems(response->RewardData);
}

}  // namespace Api::Adventure

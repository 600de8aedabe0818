/*
 * Fetches the state of the tower, stores it and hands out its model, and looks up the heroes of
 * another player. What links the calls is the saved SeenRewards: NoteRewardsSeen writes it, and
 * later Info calls read it to drop rewards that were already shown.
 */
#include "api/durirude/durirude_use_cases.h"

#include "framework/data/network/base_request.h"
#include "userdata/device/held_save_data.h"
#include "userdata/seasons/user_season_model.h"

namespace Api::Durirude {
namespace {

// The season in which the player of an account has seen the rewards of the one before.
struct SeenRewards : HeldSaveData<SeenRewards> {
  static constexpr std::string_view SaveName = "Korvane.Core.SeenTowerRewards";
  FIELDS((int64_t, Account), (DateTime, SeasonEnd))
};

bool HasSeenRewards(const UserSeasonModel& season) {
  auto& seen = SeenRewards::Instance();
  constexpr double clocksDiffer = 3600;  // seconds, at most
  // The account is compared so that a second account on the device still gets its own rewards.
  // Season ends that lie 2400 seconds apart count as the same season, those a day apart don't.
  return seen.Account == BaseRequest::GetCommonRequest().Uuid &&
         std::abs((seen.SeasonEnd - season.SeasonEndTime).TotalSeconds()) < clocksDiffer;
}

}  // namespace

void Info::UseCase::NoteRewardsSeen() {
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  if (!season) return;
  auto& seen = SeenRewards::Instance();
  seen.Account = BaseRequest::GetCommonRequest().Uuid;
  seen.SeasonEnd = season->SeasonEndTime;
  seen.Save();
}

Task<Shared<UserDurirudeModel>> Info::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return nullptr;
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
  // Has to happen before the results are stored below. Only the rewards are emptied; the ranking
  // results themselves stay.
  if (season && HasSeenRewards(*season))
    for (auto& result : response->MyPrevRankingData) result.RewardData.clear();
  UserDurirudeUseCase tower;
  tower.Set({.AreaInfos = response->DurirudeClearData,
             .RankMyInfos = response->MyRankingData,
             .InSeasonWorldIds = response->InSeasonWorldIds,
             .PrevRankMyInfos = response->MyPrevRankingData});
  co_return tower.GetModel(season ? season->Num : 1);
}

Task<RankUserInfo::Result> RankUserInfo::UseCase::ConnectAsync(int64_t targetPlayerId) {
  auto response = co_await Request{.TargetPlayerId = targetPlayerId}.ConnectAsync();
  if (!response) co_return Result();
  co_return Result{response->MainHero, response->SubHero};
}

}  // namespace Api::Durirude

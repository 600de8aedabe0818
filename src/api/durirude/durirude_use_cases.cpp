#include "api/durirude/durirude_use_cases.h"

#include "userdata/seasons/user_season_model.h"

namespace Api::Durirude {

Task<std::shared_ptr<UserDurirudeModel>> Info::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return nullptr;
  auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude);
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

/*
 * Runs the world calls and writes their replies into the local stores: rewards, tickets and
 * returning heroes after a sweep, seasons, cleared worlds with their stars, and challenge counts.
 * Stores are changed only once a response is there, so a call without one leaves the old data
 * standing. Badges are worked out last, from what has just been written. The login relies on three
 * of these calls to fill its part of the account.
 */
#include "api/world/world_use_cases.h"

#include "api/common/reply_steps.h"
#include "api/upward.h"
#include "framework/data/config/server_time.h"
#include "master/mode_masters.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Api::World {
namespace {

// The tower's seasons come again after the last one of the tables.
int SeasonInTables(int number) {
  // With 5 as the last season, 5 stays 5, 6 becomes 1 and 7 becomes 2. Subtracting 1 before the
  // remainder keeps the result from being 0. A number below 1, or an empty table, leaves the
  // number as it is.
  int last = 0;
  for (auto& row : DurirudeMaster::GetList()) last = std::max(last, row->Season);
  return number > 0 && last > 0 ? (number - 1) % last + 1 : number;
}

}  // namespace

Task<std::shared_ptr<Battle::ClearRoom::Reward>> WorldSweep::UseCase::ConnectAsync(
    int worldId, std::vector<Shared<UserCharacterModel>> heroes, AccountPtr account,
    std::shared_ptr<UserRecoveryModel> recovery) {
  // One missing hero drops the other too, so the uids below are read from real heroes only and the
  // request holds either the heroes given or two zeros.
  if (std::ranges::count(heroes, nullptr) > 0) heroes.clear();
  Request request;
  request.WorldID = worldId;
  for (auto& hero : heroes) request.RequireMembers.push_back(hero->Uid);
  if (heroes.empty()) request.RequireMembers = {0, 0};
  auto response = co_await request.ConnectAsync();
  if (!response) co_return nullptr;

  Battle::PaidRewards paid(response->RewardData, CauseType::WorldSweep, account);
  auto result = std::make_shared<Battle::ClearRoom::Reward>();
  paid.TellExperience(*result);
  result->Rewards = paid.Shown;
  result->RankUpItems = paid.LevelUps;

  for (auto& ticket : response->AdmissionTieckets) {
    // Without a recovery model each ticket of the reply is stored; with one, only the ticket of
    // its type, since that model is passed along to be updated.
    if (!recovery || recovery->RecoveryType == ticket.Type)
      StoreTicket(std::make_shared<AdmissionTicketPacket>(ticket), recovery);
  }
  for (auto& packet : response->RequireRevenants) {
    // Looks only among the heroes that were sent. If none were sent, a hero in the reply is logged
    // and skipped.
    auto hero = std::ranges::find(heroes, packet.RevenantIdx, [](auto& sent) { return sent->Uid; });
    if (hero == heroes.end()) {
      LogError("Not found revenant by uid. uid = {}", packet.RevenantIdx);
      continue;
    }
    UserCharacterUseCase().Update(**hero, [&](auto& it) { it.UpdateSweepReturnDateTime(packet); });
  }
  // Follows the crediting of the rewards, so the balances and the used item from the reply are
  // applied last.
  StoreAccount(*account, response->GoodsBag);
  StoreItem(response->UseItem);
  co_return result;
}

Task<std::shared_ptr<UserSeasonModel>> GetSeasons::UseCase::ConnectAsync(AccountPtr account,
                                                                         bool isInBackground) {
  Request request;
  // Set on the request itself rather than as one of its declared fields.
  request.IsInBackground = isInBackground;
  auto response = co_await request.ConnectAsync();
  if (!response) co_return nullptr;
  UserSeasonUseCase seasons;
  std::vector<UserSeasonEntity> entities;
  for (auto& season : response->SeasonData) {
    entities.push_back({.Type = season.Type,
                        .Num = SeasonInTables(season.Num),
                        .WeeklyNum = season.WeeklyNum,
                        .IsCalculating = season.IsCalculating,
                        .CalculateEndRemainTime = ServerTime::RemainTimeToNow(season.CalculateEndRemainTime),
                        .IsFinalSeason = season.IsFinalSeason,
                        .SeasonEndTime = ServerTime::RemainTimeToNow(season.SeasonRemainTime),
                        .FinalSeasonEndTime = ServerTime::RemainTimeToNow(season.FinalSeasonRemainTime)});
  }
  // Stored before the badge is worked out and before the model is fetched, as both are to reflect
  // the new seasons.
  seasons.Set(std::move(entities));
  if (account) UpdateBattleContentsBadge(*account);
  // All seasons are stored, but only the tower's is returned.
  co_return seasons.GetModel(SeasonType::Durirude);
}

Task<> GetClearWorldInfo::UseCase::ConnectAsync() {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return;
  auto& worlds = RepositoryMain::Instance().WorldInfo;
  // Emptied first, so worlds that the reply no longer names don't linger. The star loop below then
  // builds on the cleared rows.
  worlds = {};
  for (int worldId : response->ClearWorldIds)
    worlds.Set(UserWorldInfoEntity{.WorldId = worldId, .IsClear = true});
  // Stars can be won before a floor is cleared, and all floors of a group tell what was claimed for them.
  for (auto& floor : WorldMaster::Where<&WorldMaster::WorldType>(EnumName(E_WorldType::Gloomrift))) {
    auto& groups = response->GloomriftWorldGainStar;
    auto group = std::ranges::find(groups, floor->GroupId, &GloomriftWorldGainStarDataPacket::WorldGroupId);
    if (group == groups.end()) continue;
    // Starts from a copy of the row that may exist, to keep its IsClear. For a group with step 2
    // and floors 31 and 32, where only 31 has stars, both floors get step 2 and only 31 gets
    // stars; a floor not yet cleared gets a row of its own.
    auto held = worlds.Get(floor->World);
    auto world = held ? *held : UserWorldInfoEntity{.WorldId = floor->World};
    world.GainRewardStep = group->GainRewardStep;
    auto stage = std::ranges::find(group->Data, floor->World, &GainStarByStagePacket::WorldId);
    // A floor without stars in the reply keeps the row's default list.
    if (stage != group->Data.end() && !stage->GainStars.empty()) world.GainStars = stage->GainStars;
    worlds.Set(std::move(world));
  }
}

Task<AccountPtr> GetChallengeCount::UseCase::ConnectAsync(AccountPtr account) {
  auto response = co_await Request().ConnectAsync();
  if (!response) co_return nullptr;
  // The header is asked only after the reply, so the model is the one shown then. Null is returned
  // if there is none, and the counts are dropped.
  if (!account) account = GetHeaderUserModel();
  if (!account) co_return nullptr;
  account->UpdateWorldChallengeCount(response->Data);
  account->UpdateWorldChallengeInitRemainDateTime(ServerTime::RemainTimeToNow(response->InitRemainTime));
  UserDataUseCase().Update(*account);
  UpdateBattleContentsBadge(*account);
  co_return account;
}

Task<std::optional<RewardList>> ClaimGloomriftGainStarReward::UseCase::ConnectAsync(int groupId, uint8_t step,
                                                                                    AccountPtr account) {
  auto response = co_await Request{.WorldGroupId = groupId, .Step = step}.ConnectAsync();
  if (!response) co_return std::nullopt;
  UserWorldInfoUseCase worlds;
  // The step belongs to the group but is kept on each floor, as GetClearWorldInfo stores it, so
  // all of the group's floors are updated.
  for (auto& world : worlds.GetModels(E_WorldType::Gloomrift, groupId))
    worlds.Update(*world, [step](auto& it) { it.UpdateGainStarRewardStep(step); });
  co_return Common::UseCase::ProcessIncomingItems(response->RewardData, account);
}

}  // namespace Api::World

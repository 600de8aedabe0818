/*
 * Sends the steps of a battle run to the server and carries the replies into the user's data. A
 * BattleReport is turned into request packets by the helpers at the top; rewards come back through
 * PaidRewards, which credits them, and Describe, which arranges them for the popup. Start writes
 * the server's decisions into the shared RunState, while a world clear also updates the world
 * record, the game state, teams, products and tickets. The use cases return null or nullopt when
 * no reply arrives, and then leave the local data as it was.
 */
#include "api/battle/battle_use_cases.h"

#include "api/common/reply_steps.h"
#include "api/upward.h"
#include "data/rewards/reward_extension.h"
#include "data/run/data_stage_room_battle.h"
#include "framework/data/util/mathf_ext.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/seasons/user_season_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Api::Battle {
namespace {

using RewardExtension::Get;
using ResultPtr = std::shared_ptr<ClearRoom::Reward>;

// A hero carries its remaining HP only while FlagRemainHp is set: with Hp() 1000 and RemainHp 250
// it sends 250 of 1000, without the flag 1000 of 1000.
BattleRevenantPacket Describe(const DataCharacterHero& hero) {
  return {.RevenantIdx = hero.Uid,
          .RevenantId = hero.Master->id,
          .HP = hero.FlagRemainHp ? hero.RemainHp : hero.Hp(),
          .MaxHP = hero.Hp()};
}

// The server expects two heroes: who fights alone is told twice.
std::vector<BattleRevenantPacket> Pair(BattleRevenantPacket main, std::optional<BattleRevenantPacket> sub) {
  // The order matters: index 0 is the main hero, and DefeatToBattle relies on that. IsMain is set
  // on both entries, so the value in the report does not count.
  std::vector<BattleRevenantPacket> heroes{main, sub.value_or(main)};
  heroes[0].IsMain = true;
  heroes[1].IsMain = false;
  return heroes;
}

// Below the room's time limit, which the server checks.
int PlayTimeOf(const BattleReport& report) {
  // With a Timeout of 60, 59.8 seconds round to 60 and are sent as 59. A Timeout of 0, or a room
  // that is not a battle room, leaves the rounded time uncapped.
  int seconds = MathfExt::RoundToEvenInt(report.BattleTime);
  auto room = std::dynamic_pointer_cast<DataStageRoomBattle>(report.Room);
  int limit = room ? room->Master->Timeout : 0;
  return limit >= 1 ? std::min(seconds, limit - 1) : seconds;
}

// GainPoint has two sources: a run with 0 points and 35 souls sends 35, while one with 10 points
// sends 10 whatever its souls.
BattleInfoPacket CountsOf(const BattleReport& report) {
  return {.BattleRevenants = Pair(report.Main, report.Sub),
          .HitCount = report.DamageCount,
          .MonsterKillCount = report.EnemyKillCount,
          .BossKillCount = report.BossKillCount,
          .GainPoint = report.Point > 0 ? report.Point : report.ResultSoul,
          .PlayTime = PlayTimeOf(report)};
}

// The member pointer picks which state of a mission is read, so gained and held stars share one
// loop. The flags keep the order of the missions. The list must not be null; both callers test it
// first.
std::deque<bool> StarsOf(const std::shared_ptr<DataWorldClearMission>& missions,
                         bool (WorldClearMission::*star)() const) {
  std::deque<bool> stars;
  for (auto& mission : missions->Missions) stars.push_back((mission.*star)());
  return stars;
}
std::deque<bool> GainedStars(const BattleReport& report) {
  // A world without star missions still sends three flags, all false.
  if (!report.ClearMission) return {false, false, false};
  return StarsOf(report.ClearMission, &WorldClearMission::GainedStar);
}

// With those that the player had before. Read them before the call: its reply may find the battle gone.
std::deque<bool> HeldStars(const BattleReport& report) {
  // Empty without star missions. Those who store the stars test ClearMission again, so the empty
  // list is not written to a world.
  if (!report.ClearMission) return {};
  return StarsOf(report.ClearMission, &WorldClearMission::CurrentStar);
}

// Coins first, then equipment, then items. Other things are not listed.
ResultPtr Describe(const PaidRewards& paid) {
  // Reads Shown as it stands, so whatever should appear must be appended before this call. Coins
  // of 100 and 50 give a RewardCoin of 150 and stay two entries in the list.
  auto result = std::make_shared<ClearRoom::Reward>();
  paid.TellExperience(*result);
  result->RankUpItems = paid.LevelUps;
  for (auto& reward : paid.Shown) {
    auto goods = Get<RewardGoods>(reward);
    if (!goods || !goods->HasType({GoodsType::Coin})) continue;
    result->RewardCoin += goods->Data->Value;
    result->Rewards.push_back(reward);
  }
  // One pass for each type puts equipment ahead of items and keeps the server's order within each.
  for (auto type : {RewardType::Equipment, RewardType::Item}) {
    std::ranges::copy_if(paid.Shown, std::back_inserter(result->Rewards),
                         [&](auto& reward) { return reward->Type == type; });
  }
  return result;
}

// Credits the packets too, so a list of packets must pass through here or through PaidRewards
// once, not both.
void AppendRewards(RewardList& list, const std::vector<RewardPacket>& packets) {
  std::ranges::move(Common::UseCase::ProcessIncomingItems(packets), std::back_inserter(list));
}

// A first clear may open another mode, which the screen of all modes then announces.
void OpenContents(int worldId) {
  for (auto [key, mode] : {std::pair("DurirudeOpenWorldKey", E_WorldType::Durirude),
                           {"SubWorldOpenWorldKey", E_WorldType::Storehouse},
                           {"ZedizevOpenWorldKey", E_WorldType::Zedizev}}) {
    // A missing key reads as 0. The first match ends the search, since only one mode can be held
    // for announcing.
    if (worldId != GlobalConfigMaster::GetInt(key, 0)) continue;
    UserGameSaveData::Instance().OpenExpeditionContents = mode;
    UserGameSaveData::Instance().Save();
    return;
  }
}

// Records a world clear locally. The stars must be those read before the request; isFirst comes
// from the server's clear type, not from the local record.
void StoreClear(const BattleReport& report, UserWorldInfoModel& world, const std::deque<bool>& stars,
                bool isFirst) {
  UserWorldInfoUseCase().Update(world, [&](auto& it) {
    it.UpdateWorldClear(true);
    if (report.ClearMission) it.UpdateGainStars(stars);
  });

  auto& state = GameDataManager::Instance();
  // A repeated clear sets this back to 0, so an earlier first clear does not linger.
  state.FirstClearWorldId = isFirst ? report.WorldId : 0;
  if (isFirst) {
    SetUserProperty("current_main_id", world.Data.Name());
    OpenContents(report.WorldId);
  }
  // Keeps the highest id: after world 12, clearing world 9 leaves 12.
  if (world.WorldType == E_WorldType::Gloomrift)
    state.LastClearGloomriftWorldId = std::max(state.LastClearGloomriftWorldId, report.WorldId);
  if (world.WorldType != E_WorldType::Durirude) return;
  // Remembers which season this clear belongs to. Without a season model the values saved earlier
  // stay.
  if (auto season = UserSeasonUseCase().GetModel(SeasonType::Durirude)) {
    auto& saved = UserGameSaveData::Instance();
    saved.CurrentDurirudeSeasonNum = season->Num;
    saved.CurrentDurirudeSeasonEnd = season->SeasonEndTime;
    saved.Save();
  }
  if (auto account = UserDataUseCase().GetModel()) UpdateBattleContentsBadge(*account);
}

}  // namespace

// Only the ticket is stored here; the room layout goes back to the caller, who builds the run from
// it.
Task<std::optional<std::vector<RoomLayoutPacket>>> Ready::UseCase::ConnectAsync(int worldId,
                                                                                bool isPractice) {
  auto response = co_await Request{.WorldId = worldId, .IsPractice = isPractice}.ConnectAsync();
  if (!response) co_return std::nullopt;
  StoreTicket(response->UseTicket);
  co_return response->RoomLayout;
}

// Builds the request from the run alone, without sending it. A null DataHeroSub becomes nullopt,
// which makes Pair repeat the main hero.
auto Start::UseCase::RequestOf(const RunState& run) -> Request {
  Request request;
  auto& sub = run.DataHeroSub;
  request.BattleRevenants = Pair(Describe(*run.DataHero), sub ? std::optional(Describe(*sub)) : std::nullopt);
  return request;
}

// Fills the run from the reply, and returns the boards as well as storing them. Without a reply
// the run is unchanged.
Task<std::optional<std::vector<SelectSkillBoardPacket>>> Start::UseCase::ConnectAsync(
    std::shared_ptr<RunState> run) {
  auto response = co_await RequestOf(*run).ConnectAsync();
  if (!response) co_return std::nullopt;
  auto& map = *run->DataWorld->CurrentMap;
  // Must come before CurrentRoom is read below, so that the souls go to the room just entered and
  // not to the one before it.
  map.UpdateRoom(response->RoomSequence, response->RoomID);
  if (auto room = std::dynamic_pointer_cast<DataStageRoomBattle>(map.CurrentRoom))
    room->SetSoul(response->GainSoul);
  run->FieldDropCount = response->FieldDropCount;
  run->SelectableSkillBoards = response->SelectableSkills;
  run->RelicShopRefreshCount = response->RecallCount;
  run->ContinueCount = response->ContinueCount;
  co_return response->SelectableSkills;
}

// Reports the finished fight and returns the skill boards to choose from, with the points. Nothing
// is stored here.
Task<std::optional<End::Result>> End::UseCase::ConnectAsync(BattleReport report, bool leavesInputFree) {
  Request request{.BattleInfo = CountsOf(report)};
  request.LeavesInputFree = leavesInputFree;
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;
  co_return Result{response->SelectableSkills, response->DurirudePoint};
}

// The report is taken by value, so the coroutine keeps its own copy while it waits for the reply.
// What follows the reply depends on the clear type: a mere room clear ends early, a world clear is
// stored and paid.
Task<std::optional<ClearRoom::Result>> ClearRoom::UseCase::ConnectAsync(BattleReport report) {
  Request request;
  // Only the heroes and the time are filled in; hits, kills and points are left at their defaults,
  // as End reports those.
  request.BattleInfo.BattleRevenants = Pair(report.Main, report.Sub);
  request.BattleInfo.PlayTime = PlayTimeOf(report);
  // Stars count only in the last room; any other room sends three times false.
  request.GainStars = {false, false, false};
  if (report.Room && report.Room->IsEndRoom) request.GainStars = GainedStars(report);
  auto stars = HeldStars(report);
  auto response = co_await request.ConnectAsync();
  if (!response) co_return std::nullopt;

  bool isFirst = response->ClearType == RoomClearType::WorldFirstClear;
  // The world is not finished yet: the popup data is empty and only the bonus point matters.
  if (!isFirst && response->ClearType != RoomClearType::WorldClear)
    co_return Result{std::make_shared<Reward>(), response->DurirudeBonusPoint};

  if (auto world = UserWorldInfoUseCase().GetModel(report.WorldId))
    StoreClear(report, *world, stars, isFirst);

  // Built first, so that its level and experience from before are those ahead of any reward of
  // this reply. First clear rewards are credited separately and stay out of the popup's experience
  // and coin sums.
  PaidRewards paid(response->WorldClearRewards, CauseType::WorldClear);
  auto firstClear = Common::UseCase::ProcessIncomingItems(response->WorldFirstClearRewards);
  // Field drops are added whatever their cause, and before Describe, which sorts them in with the
  // rest.
  AppendRewards(paid.Shown, response->FieldDropRewards);
  auto result = Describe(paid);
  // With first clear rewards A, B and C, A becomes FirstClearItem, and B and C go to the front of
  // the list, ahead of the coins.
  if (!firstClear.empty()) {
    result->FirstClearItem = firstClear.front();
    result->Rewards.insert(result->Rewards.begin(), firstClear.begin() + 1, firstClear.end());
  }
  // The tower's result page names no rewards: its list of floors does.
  auto world = WorldMaster::GetOrDefault(report.WorldId);
  // Moves the entries out of firstClear, so it has to stay after the copies above. The floor list
  // gets the first one too.
  if (world && world->WorldType == EnumName(E_WorldType::Durirude))
    std::ranges::move(firstClear, std::back_inserter(GameDataManager::Instance().TowerFloorReward));

  // Present only when the clear brought a new team; it is stored under the server's TeamIdx.
  if (auto& team = response->NewTeam) {
    RepositoryMain::Instance().Team.Set(
        UserTeamEntity{.Id = team->TeamIdx, .TeamType = team->TeamType, .Members = team->Members});
  }
  StoreProducts(response->NewPopupProducts, ShopMenuType::PopUpStandard);
  StoreTicket(response->UseTicket);
  co_return Result{result, response->DurirudeBonusPoint};
}

// Reports a lost run. Stars and rewards are still taken from it, but the world is not marked as
// cleared.
Task<ResultPtr> DefeatToBattle::UseCase::ConnectAsync(BattleReport report) {
  Request request;
  request.BattleInfo = CountsOf(report);
  // Only the main hero is set to 0; the second entry keeps the HP that the report gave.
  request.BattleInfo.BattleRevenants.front().HP = 0;
  // Replaces the capped time from CountsOf: with a Timeout of 60, a defeat at 60.2 seconds sends
  // 60, not 59.
  request.BattleInfo.PlayTime = MathfExt::RoundToEvenInt(report.BattleTime);
  request.GainStars = GainedStars(report);
  auto stars = HeldStars(report);
  auto response = co_await request.ConnectAsync();
  if (!response) co_return nullptr;

  if (report.ClearMission) {
    UserWorldInfoUseCase worlds;
    worlds.Update(*worlds.GetModel(report.WorldId), [&](auto& it) { it.UpdateGainStars(stars); });
  }
  PaidRewards paid(response->WorldClearRewards, CauseType::WorldClear);
  AppendRewards(paid.Shown, response->FieldDropRewards);
  StoreProducts(response->NewPopupProducts, ShopMenuType::PopUpStandard);
  co_return Describe(paid);
}

// Any pay type other than Ads is sent as Moonstone. The gem balance and the advert count are taken
// from the reply, not computed here, and the account must not be null.
Task<std::shared_ptr<Continue::Response>> Continue::UseCase::ConnectAsync(E_PayType payType,
                                                                          AccountPtr account) {
  auto response = co_await Request{.ActionType = payType == E_PayType::Ads ? SpecificActionType::Ad
                                                                           : SpecificActionType::Moonstone}
                      .ConnectAsync();
  if (!response) co_return nullptr;
  account->UpdateFreeGem(response->MoonStone);
  account->UpdateReviveAdsCount(response->RemainCount);
  UserDataUseCase().Update(*account);
  co_return response;
}

// An unknown event returns null before anything is sent. The world to mark as cleared comes from
// the event's own row, not from the reply.
Task<ResultPtr> BattleExperienceClearWorld::UseCase::ConnectAsync(int eventId) {
  auto event = RevenantRegularEventMaster::Get(eventId);
  if (!event) co_return nullptr;
  auto response = co_await Request{.EventId = event->Id}.ConnectAsync();
  if (!response) co_return nullptr;
  UserWorldInfoUseCase worlds;
  worlds.Update(*worlds.GetModel(event->WorldID), [](auto& it) { it.UpdateWorldClear(true); });
  PaidRewards paid(response->Rewards, CauseType::WorldClear);
  auto result = Describe(paid);
  // A trial has no reward of a first clear to show its gems as.
  std::ranges::copy_if(paid.Shown, std::back_inserter(result->Rewards), [](auto& reward) {
    auto goods = Get<RewardGoods>(reward);
    return goods && !goods->HasType({GoodsType::Coin});
  });
  co_return result;
}

// Rebuilds the held skills from the reply, each from its master row with the server's level.
Task<std::optional<PickSkill::Result>> PickSkill::UseCase::ConnectAsync(int boardKey,
                                                                        std::vector<int> selectedSkillIds) {
  auto response =
      co_await Request{.BoardKey = boardKey, .PickupSkillIds = std::move(selectedSkillIds)}.ConnectAsync();
  if (!response) co_return std::nullopt;
  Result result{.Point = response->DurirudePoint};
  for (auto& held : response->PossessedSkills) {
    auto row = HeroSkillMaster::First<&HeroSkillMaster::id>(held.SkillId);
    // A skill without a master row is logged and left out, so the result can be shorter than the
    // server's list.
    if (!row) {
      LogError("no hero skill {}", held.SkillId);
      continue;
    }
    result.Skills.push_back(std::make_shared<DataHeroSkill>(row));
    result.Skills.back()->Level = held.Level;
  }
  co_return result;
}

// The caller replaces the board and the remaining count with these. A filled optional only tells
// that a reply came; the board pointer inside is passed on unchecked.
Task<std::optional<RerollSkill::Result>> RerollSkill::UseCase::ConnectAsync(int boardKey) {
  auto response = co_await Request{.BoardKey = boardKey}.ConnectAsync();
  if (!response) co_return std::nullopt;
  co_return Result{response->SelectableSkill, response->RemainCount};
}

}  // namespace Api::Battle

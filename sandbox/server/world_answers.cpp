/*
 * Answers requests about world progress, daily entries, star rewards, sweeps and the tower with
 * its rankings, and gives other code the rules for entering and clearing worlds. Entering is split
 * in two: PayEntry checks and pays, and CountEntry takes one of the day's entries afterwards.
 * NoteClear, NoteStars and OpenMode record what a clear brings. The tower runs in weekly seasons:
 * scores gather in the account's Tower, EndTowerSeason turns them into results, and the next
 * EnterTower pays for those.
 */
#include "answers.h"
#include "api/durirude/durirude_endpoints.h"
#include "api/user/user_endpoints.h"
#include "api/world/world_endpoints.h"
#include "data/config/global_config.h"
#include "data/enums/game_enums.h"
#include "engine/core/text.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/mode_masters.h"
#include "worlds.h"

namespace Sandbox {
namespace {

// Null means that the group has no daily counter. DemandEntry and CountEntry let such worlds
// through, while ChargeChallenge treats it as an error.
WorldChallengeCountPacket* ChallengeOf(Player& player, int worldGroup) {
  auto& challenges = player.account.Challenges;
  auto challenge = std::ranges::find(challenges, worldGroup, &WorldChallengeCountPacket::WorldGroupId);
  return challenge == challenges.end() ? nullptr : &*challenge;
}

void DemandEntry(Player& player, const WorldMaster& world) {
  auto* challenge = ChallengeOf(player, world.GroupId);
  Demand(!challenge || challenge->EnterableCount > 0, ErrorCode::ERROR_NO_MORE_ENTERABLE_IN_TODAY);
}

// Creates an empty record for a group that has none, so this changes the account even when it is
// only asked.
GloomriftWorldGainStarDataPacket& StarsOf(Player& player, int worldGroup) {
  auto& groups = player.account.Stars;
  auto group = std::ranges::find(groups, worldGroup, &GloomriftWorldGainStarDataPacket::WorldGroupId);
  return group != groups.end()
             ? *group
             : groups.emplace_back(GloomriftWorldGainStarDataPacket{.WorldGroupId = worldGroup});
}

void GetProgress(Player& player, const Api::World::GetClearWorldInfo::Request&,
                 Api::World::GetClearWorldInfo::Response& response) {
  response.ClearWorldIds = player.account.ClearedWorlds;
  response.GloomriftWorldGainStar = player.account.Stars;
}

void GetSeasons(Player& player, const Api::World::GetSeasons::Request&,
                Api::World::GetSeasons::Response& response) {
  // A season lasts until the player's week ends, so both remaining times of the season are the
  // same.
  auto left = player.Remaining(player.account.NextWeek);
  int season = TowerSeason(player);
  response.SeasonData = {{.Type = SeasonType::Durirude,
                          .Num = season,
                          .WeeklyNum = static_cast<int16_t>(season),
                          .CalculateEndRemainTime = player.Remaining(player.account.TowerSettled),
                          .SeasonRemainTime = left,
                          .FinalSeasonRemainTime = left}};
}

void GetChallenges(Player& player, const Api::World::GetChallengeCount::Request&,
                   Api::World::GetChallengeCount::Response& response) {
  response.Data = player.account.Challenges;
  response.InitRemainTime = player.Remaining(player.account.NextDay);
}

// An advert brings more entries once a day.
void ChargeChallenge(Player& player, const Api::World::ChargeChallengeCount::Request& request,
                     Api::World::ChargeChallengeCount::Response& response) {
  auto* challenge = ChallengeOf(player, request.WorldGroupId);
  Demand(challenge != nullptr, ErrorCode::ERROR_NOT_FOUND_WORLD_PROTOTYPE);
  Demand(!challenge->IsChargeByAd, ErrorCode::ERROR_ALREADY_CHARGED_CHALLENGE_COUNT);
  // If the configuration has no such entry, the defaults of DailyBattleResetCount apply.
  auto rules = GlobalConfigMaster::GetDataAtJson<DailyBattleResetCount>().value_or(DailyBattleResetCount());
  challenge->IsChargeByAd = true;
  // The entries are added to what is left: 1 left and 2 by advert make 3.
  challenge->EnterableCount = static_cast<uint8_t>(challenge->EnterableCount + rules.ChargeCountByAd);
  response.CurrentCount = challenge->EnterableCount;
}

// One step of a star reward, as FromJson reads it from the ClearReward column: the stars needed in
// all, and the set given for them.
struct StarStep {
  FIELDS((int, StackStarPoint), (int, RewardGroupKey))
};

void ClaimStars(Player& player, const Api::World::ClaimGloomriftGainStarReward::Request& request,
                Api::World::ClaimGloomriftGainStarReward::Response& response) {
  // Any Gloomrift world of the group would do to find the reward row; the first is taken.
  auto world = WorldMaster::First<&WorldMaster::GroupId, &WorldMaster::WorldType>(
      request.WorldGroupId, EnumName(E_WorldType::Gloomrift));
  auto& row = Existing(GloomriftClearRewardMaster::Get(Existing(world).RewardGroupId));
  auto steps = FromJson<std::vector<StarStep>>(row.ClearReward);
  auto& group = StarsOf(player, request.WorldGroupId);
  // Steps count from 1 and are claimed in order. After step 2 only a request for 3 passes; an
  // earlier one counts as already claimed, and a later one is invalid.
  Demand(request.Step > group.GainRewardStep, ErrorCode::ERROR_ALREADY_GOT_STAGE_CLEAR_REWARD);
  Demand(request.Step == group.GainRewardStep + 1 && request.Step <= steps.size(),
         ErrorCode::SYSTEM_INVALID_ARGUMENT);
  // GainRewardStep is the number of steps claimed and so also the index of the next one. The
  // demand above keeps it within the list.
  auto& step = steps[group.GainRewardStep];
  ptrdiff_t stars = 0;
  // Stars are added up over all stages of the group, not only the latest.
  for (auto& stage : group.Data) stars += std::ranges::count(stage.GainStars, true);
  Demand(stars >= step.StackStarPoint, ErrorCode::ERROR_NOT_YET_CLEARED_STAGE);
  ++group.GainRewardStep;
  response.RewardData = player.GiveSet(CauseType::GainStarReward, step.RewardGroupKey);
}

// ── The sweep ──

// Either of the world's two conditions will do.
bool MaySweep(const RevenantMaster& hero, int level, const SweepMaster& rules) {
  auto fits = [&](const NullableString& rarity, int grade, const NullableString& element, int leastLevel) {
    // An empty rarity or element sets no condition, and the element None fits every hero too. All
    // parts of one condition must be met together.
    return (rarity.empty() || hero.ERarity() >= ParseEnum<Rarity>(rarity)) && hero.Grade >= grade &&
           (element.empty() || element == EnumName(E_ElementType::None) || hero.ElementType == element) &&
           level >= leastLevel;
  };
  return fits(rules.REQUIRE_RARITY_1, rules.REQUIRE_GRADE_1, rules.REQUIRE_ELEMENT_1, rules.REQUIRE_LV_1) ||
         fits(rules.REQUIRE_RARITY_2, rules.REQUIRE_GRADE_2, rules.REQUIRE_ELEMENT_2, rules.REQUIRE_LV_2);
}

void SendSweepers(Player& player, const std::vector<int64_t>& members, const SweepMaster& rules,
                  std::vector<RevenantPacket>& sent) {
  // Exactly two different heroes go. The size is tested before the elements are read.
  Demand(members.size() == 2 && members[0] != members[1], ErrorCode::ERROR_TEAM_MEMBER);
  for (size_t i = 0; i < 2; ++i) {
    auto& hero = player.Hero(members[i]);
    Demand(player.Remaining(hero.SweepReturnRemainTime) == 0, ErrorCode::ERROR_TEAM_MEMBER);
    Demand(MaySweep(Existing(RevenantMaster::Get(hero.RevenantId)), hero.Level, rules),
           ErrorCode::ERROR_TEAM_MEMBER);
    // The cool time is in minutes: 120 becomes 7200 seconds from now.
    hero.SweepReturnRemainTime = player.now.AddSeconds(rules.SWEEP_COOL_TIME * 60.0).Ticks;
    sent.push_back(hero);
    // The account keeps the moment of return, while the client expects the time left, so only the
    // copy is changed.
    sent.back().SweepReturnRemainTime = player.Remaining(hero.SweepReturnRemainTime);
  }
}

void Sweep(Player& player, const Api::World::WorldSweep::Request& request,
           Api::World::WorldSweep::Response& response) {
  auto& world = Existing(WorldMaster::Get(request.WorldID), ErrorCode::ERROR_NOT_FOUND_WORLD_PROTOTYPE);
  Demand(player.HasCleared(world.World), ErrorCode::ERROR_NOT_YET_CLEARED_STAGE);
  // Ids of 0 are empty places, so a list of zeros is a sweep without heroes.
  bool hasHeroes = std::ranges::any_of(request.RequireMembers, [](auto id) { return id != 0; });
  if (hasHeroes)
    SendSweepers(player, request.RequireMembers, Existing(SweepMaster::Get(world.World)),
                 response.RequireRevenants);
  // The entries of a material dungeon are its sweeps without heroes.
  auto type = TypeOf(world);
  // Zedizev always uses up an entry, but a storehouse only when no heroes are sent, as they pay
  // with their cool time instead.
  bool takesEntry = type == E_WorldType::Zedizev || (type == E_WorldType::Storehouse && !hasHeroes);
  if (takesEntry) DemandEntry(player, world);
  if (auto ticket = PayEntry(player, world)) response.AdmissionTieckets = {*ticket};
  // The entry is checked before the ticket is paid and counted only afterwards, so a refused
  // payment uses up none.
  if (takesEntry) CountEntry(player, world);
  response.RewardData = player.GiveSet(CauseType::WorldSweep, ShownRewards(world));
  response.GoodsBag = std::make_shared<GoodsBagPacket>(player.account.Goods);
}

// ── The tower ──

int64_t ScoreOf(const Account& account, DurirudeRankingType board) {
  // Scores of 300 and 500 give 800 on the PointStack board and 500 on the other. The sum is kept
  // in 64 bits.
  int64_t sum = 0, best = 0;
  for (auto& world : account.Tower) {
    sum += world.BestScore;
    best = std::max<int64_t>(best, world.BestScore);
  }
  return board == DurirudeRankingType::PointStack ? sum : best;
}

// Everyone with a score in this season, the best first.
std::vector<const Account*> Ranking(const Player& player, DurirudeRankingType board) {
  // Accounts whose week ends at the same moment are in the same season, so one that has not moved
  // on to it is left out. The pointers lead into `everyone` and own nothing.
  std::vector<const Account*> ranking;
  for (auto& account : player.everyone)
    if (account.NextWeek == player.account.NextWeek && !account.Tower.empty()) ranking.push_back(&account);
  std::ranges::sort(ranking, std::greater(), [&](auto* account) { return ScoreOf(*account, board); });
  return ranking;
}

// From 1, with its share of all places in percent; nothing for a player without a score.
std::optional<std::pair<int64_t, int64_t>> PlaceOf(const Player& player, DurirudeRankingType board) {
  auto ranking = Ranking(player, board);
  auto place = std::ranges::find(ranking, player.account.Info.AccountIdx,
                                 [](auto* account) { return account->Info.AccountIdx; });
  if (place == ranking.end()) return std::nullopt;
  int64_t rank = place - ranking.begin() + 1;
  // The share is rounded down: first of 3 gives 33, and first of 200 gives 0. The list holds at
  // least this player, so there is no division by zero.
  return std::pair(rank, rank * 100 / std::ssize(ranking));
}

std::vector<RewardPacket> PayRanking(Player& player, const MyPrevDurirudeRankingPacket& result) {
  for (auto& tier : DurirudeRankingRewardMaster::Where<&DurirudeRankingRewardMaster::RankingType>(
           EnumName(result.RankingType))) {
    bool isShare = tier->RankingRewardType == EnumName(E_RankingRewardType::Percent);
    // The first tier that fits is paid, so the table must list the best tiers first. With limits
    // 1, 10 and 100, rank 5 gets the reward for 10.
    if ((isShare ? result.TopRankingPer : result.Rank) <= tier->RankingValue)
      return player.GiveSet(isShare ? CauseType::DurirudePercentReward : CauseType::DurirudeRankReward,
                            tier->RankingReward);
  }
  return {};
}

// The first visit of a season pays for the one before. Each tells of it, since the client may not have heard.
void EnterTower(Player& player, const Api::Durirude::Info::Request&,
                Api::Durirude::Info::Response& response) {
  response.DurirudeClearData = player.account.Tower;
  for (auto& row : DurirudeMaster::Where<&DurirudeMaster::Season>(TowerSeason(player)))
    response.InSeasonWorldIds.push_back(row->World);
  for (auto board : {DurirudeRankingType::PointStack, DurirudeRankingType::Record})
    if (auto place = PlaceOf(player, board))
      response.MyRankingData.push_back({board, place->second, place->first, ScoreOf(player.account, board)});
  auto& results = player.account.LastTower;
  // The exchange marks the results as paid and returns the old mark, so the rewards are given
  // once. They are stored in the results for later visits.
  if (!std::exchange(player.account.IsLastTowerPaid, true))
    for (auto& result : results) result.RewardData = PayRanking(player, result);
  // The stored rewards were recorded at the time of payment, so they are renewed on each visit
  // before they are sent.
  for (auto& result : results) player.BringUpToDate(result.RewardData);
  response.MyPrevRankingData = results;
}

const TeamInfoPacket* TowerTeamOf(const Account& account) {
  auto team = std::ranges::find(account.Teams, WorldType::Durirude, &TeamInfoPacket::TeamType);
  // A team with fewer than two members counts as none, because HeroOf reads places 0 and 1 without
  // a check of its own.
  return team == account.Teams.end() || team->Members.size() < 2 ? nullptr : &*team;
}

const RevenantPacket* HeroOf(const Account& account, int place) {
  auto* team = TowerTeamOf(account);
  if (!team) return nullptr;
  auto hero = std::ranges::find(account.Heroes, team->Members[static_cast<size_t>(place)],
                                &RevenantPacket::RevenantIdx);
  // A team may name a hero that is not in the account's list, and then the place is shown as
  // empty.
  return hero == account.Heroes.end() ? nullptr : &*hero;
}

void GetRanking(Player& player, const Api::Durirude::RankList::Request& request,
                Api::Durirude::RankList::Response& response) {
  for (auto board : {DurirudeRankingType::PointStack, DurirudeRankingType::Record}) {
    auto ranking = Ranking(player, board);
    // Places count from 1: an offset of 11 with a limit of 10 brings places 11 to 20, or fewer if
    // the ranking ends before. Both boards go into the same reply.
    for (int i = std::max(request.OffSet, 1); i <= std::ssize(ranking) && i < request.OffSet + request.Limit;
         ++i) {
      auto& account = *ranking[static_cast<size_t>(i) - 1];
      auto *main = HeroOf(account, 0), *sub = HeroOf(account, 1);
      // A missing hero is sent as id 0, so a player without a tower team still appears in the
      // ranking.
      response.RankingData.push_back({account.Info.AccountIdx, account.Info.Nickname,
                                      main ? main->RevenantId : 0, sub ? sub->RevenantId : 0, board,
                                      i * 100 / std::ssize(ranking), i, ScoreOf(account, board)});
    }
  }
}

void GetRankedHeroes(Player& player, const Api::Durirude::RankUserInfo::Request& request,
                     Api::Durirude::RankUserInfo::Response& response) {
  auto account = std::ranges::find(player.everyone, request.TargetPlayerId,
                                   [](auto& other) { return other.Info.AccountIdx; });
  Demand(account != player.everyone.end(), ErrorCode::SYSTEM_NOT_FOUND_USER_DATA);
  auto show = [&](const RevenantPacket* hero) -> std::shared_ptr<Api::Model::Durirude::DurirudeHero> {
    // An empty place stays null in the reply.
    if (!hero) return nullptr;
    auto shown = std::make_shared<Api::Model::Durirude::DurirudeHero>();
    shown->HeroId = hero->RevenantId;
    shown->Level = hero->Level;
    for (auto& piece : account->Equipment) {
      // Equipment is matched by the index of the held hero and not by the id of its kind, since
      // several held heroes can share that id.
      if (piece.RevenantIdx != hero->RevenantIdx) continue;
      auto& equip = shown->DurirudeEquips.emplace_back();
      equip.EquipId = piece.EquipmentId;
      equip.Level = piece.Level;
      for (auto& option : piece.ToEquipOptions()) equip.SubSkills.push_back(option.OptionID);
    }
    return shown;
  };
  response.MainHero = show(HeroOf(*account, 0));
  response.SubHero = show(HeroOf(*account, 1));
}

void ClearAllWorlds(Player& player, const Api::Gm::ClearAllWorlds::Request&,
                    Api::Gm::ClearAllWorlds::Response&) {
  // Runs the same two steps for every world in the table, without entry costs or rewards.
  for (auto& world : WorldMaster::GetList()) {
    NoteClear(player, *world);
    OpenMode(player, world->World);
  }
}

}  // namespace

E_WorldType TypeOf(const WorldMaster& world) { return ParseEnum<E_WorldType>(world.WorldType); }

AdmissionTicketType TicketOf(const WorldMaster& world) {
  // Only Invasion has a ticket of its own; all other types are paid in elixir.
  return TypeOf(world) == E_WorldType::Invasion ? AdmissionTicketType::Invasion : AdmissionTicketType::Elixir;
}

std::shared_ptr<AdmissionTicketPacket> PayEntry(Player& player, const WorldMaster& world) {
  // Each difficulty can be begun at once.
  bool isFirstFloor = TypeOf(world) == E_WorldType::Gloomrift && world.identifier <= 1 && world.Index <= 1;
  // A world is open if it is a first floor, has no world before it, or that one has been cleared.
  Demand(isFirstFloor || world.OpenWorldId == 0 || player.HasCleared(world.OpenWorldId),
         ErrorCode::ERROR_NOT_ENTERABLE_WORLD);
  if (TypeOf(world) == E_WorldType::Zedizev) DemandEntry(player, world);
  // Until TowerSettled has passed, the tower is closed.
  if (TypeOf(world) == E_WorldType::Durirude)
    Demand(player.now.Ticks >= player.account.TowerSettled, ErrorCode::ERROR_OUT_OF_SEASON);
  player.Note(world.WorldType);
  // Null tells the caller that no ticket was needed. A refusal ends in a demand and never in null.
  if (world.NeedTicketCount == 0) return nullptr;
  return std::make_shared<AdmissionTicketPacket>(player.PayTicket(TicketOf(world), world.NeedTicketCount));
}

void CountEntry(Player& player, const WorldMaster& world) {
  auto* challenge = ChallengeOf(player, world.GroupId);
  // The test for 0 keeps the unsigned counter from wrapping round. A group without a counter is
  // passed over.
  if (challenge && challenge->EnterableCount > 0) --challenge->EnterableCount;
}

// Missions hear of every clear, but the world is listed only once. The result is true only for the
// first clear.
bool NoteClear(Player& player, const WorldMaster& world) {
  player.Note("Battle");
  player.Note("TargetWorldClear", 1, world.World);
  if (player.HasCleared(world.World)) return false;
  player.account.ClearedWorlds.push_back(world.World);
  return true;
}

// Clearing the world that the configuration names for a mode gives the player a team for it, with
// the members of the first team.
std::shared_ptr<TeamInfoPacket> OpenMode(Player& player, int worldId) {
  for (auto [key, type] : {std::pair("DurirudeOpenWorldKey", WorldType::Durirude),
                           {"SubWorldOpenWorldKey", WorldType::Storehouse},
                           {"ZedizevOpenWorldKey", WorldType::Zedizev},
                           {"InvasionOpenWorldKey", WorldType::Invasion}}) {
    auto& teams = player.account.Teams;
    if (GlobalConfigMaster::GetInt(key, 0) != worldId || teams.empty()) continue;
    // A mode that already has its team is skipped, so calling this again for the same world does
    // not add a second one.
    if (std::ranges::count(teams, type, &TeamInfoPacket::TeamType) > 0) continue;
    teams.push_back({++player.account.LastId, type, teams.front().Members});
    // At most one mode is opened in a call.
    return std::make_shared<TeamInfoPacket>(teams.back());
  }
  return nullptr;
}

void NoteStars(Player& player, const WorldMaster& world, const std::deque<bool>& gained) {
  // Without a star nothing is stored, so no empty record is made.
  if (std::ranges::count(gained, true) == 0) return;
  auto& stages = StarsOf(player, world.GroupId).Data;
  auto stage = std::ranges::find(stages, world.World, &GainStarByStagePacket::WorldId);
  if (stage == stages.end()) stage = stages.insert(stage, {.WorldId = world.World});
  stage->GainStars.resize(std::max(stage->GainStars.size(), gained.size()));
  // Stars are only added and never lost: the first and third from before and the second from now
  // make all three. The list was first lengthened to the longer of the two.
  for (size_t i = 0; i < gained.size(); ++i) stage->GainStars[i] = stage->GainStars[i] || gained[i];
}

// Tower worlds take their rewards from the tower's table. If that has no row for the world, its
// own column is used as for all others.
int ShownRewards(const WorldMaster& world) {
  auto tower = TypeOf(world) == E_WorldType::Durirude ? DurirudeMaster::GetOrDefault(world.World) : nullptr;
  return tower ? tower->RewardGroup : world.DisplayItemIds;
}

void EndTowerSeason(Player& player) {
  auto& account = player.account;
  // Results that are still unpaid stay for a player who did not play this season, so the next
  // visit can pay them.
  if (account.IsLastTowerPaid) account.LastTower.clear();
  if (account.Tower.empty()) return;
  account.LastTower.clear();
  account.IsLastTowerPaid = false;
  for (auto board : {DurirudeRankingType::PointStack, DurirudeRankingType::Record})
    if (auto place = PlaceOf(player, board))
      account.LastTower.push_back({{}, board, place->second, place->first, ScoreOf(account, board)});
  // The scores go last, since PlaceOf and ScoreOf still read them above. The ranking compares
  // NextWeek too, so this has to run before the player's week moves on.
  account.Tower.clear();
}

int TowerSeason(const Player& player) {
  int last = 0;
  for (auto& row : DurirudeMaster::GetList()) last = std::max(last, row->Season);
  // The seasons of the table take turns week by week: with 4 of them, week 2900 gives season 1 and
  // week 2901 season 2. A table without seasons gives 1, which also avoids a division by zero.
  return last == 0 ? 1 : static_cast<int>(player.account.NextWeek / TimeSpan::FromDays(7).Ticks % last) + 1;
}

// Registers the handlers for progress, sweeps and the tower, and the one that clears all worlds.
void AddWorldAnswers(Answers& answers) {
  answers.Add(&GetProgress);
  answers.Add(&GetSeasons);
  answers.Add(&GetChallenges);
  answers.Add(&ChargeChallenge);
  answers.Add(&ClaimStars);
  answers.Add(&Sweep);
  answers.Add(&EnterTower);
  answers.Add(&GetRanking);
  answers.Add(&GetRankedHeroes);
  answers.Add(&ClearAllWorlds);
}

}  // namespace Sandbox

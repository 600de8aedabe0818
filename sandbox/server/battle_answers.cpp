/*
 * Takes a player through a battle, from the entry over its rooms to the rewards. Enter lays out
 * the rooms and pays; StartRoom rolls what a room holds, EndFight books its soul, drops and
 * points, PickRelics and Reroll work on the boards offered, and LeaveRoom moves on or, after the
 * last room, closes the run and pays. Lose and GiveUp close it early. They share account.Run,
 * where IsStarted and IsFought tell how far the current room has come. As a client may repeat a
 * call it got no answer to, calls either check that state or go through ActOnce.
 */
#include "answers.h"
#include "api/battle/battle_endpoints.h"
#include "data/characters/units.h"
#include "data/run/data_relic_price_table.h"
#include "data/run/data_relic_prob_main.h"
#include "data/run/data_stage_room_battle.h"
#include "dice.h"
#include "engine/core/text.h"
#include "master/battle_masters.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/mode_masters.h"
#include "master/run_masters.h"
#include "master/shop_masters.h"
#include "worlds.h"

namespace Sandbox {
namespace {

// Told both when the player has no run and when the world of his run is no longer in the table.
constexpr ErrorCode NoBattle = ErrorCode::ERROR_NOT_FOUND_Battle_WORLD;

// The reference is good only while something holds the run. Whoever takes it out of the account
// must keep the pointer as long as the reference is used, as LeaveRoom does.
Run& RunOf(Player& player) {
  Demand(player.account.Run != nullptr, NoBattle);
  return *player.account.Run;
}
const WorldMaster& WorldOf(const Run& run) { return Existing(WorldMaster::Get(run.WorldId), NoBattle); }
// Room indexes RoomIds and Rooms alike, which LayOut fills in step.
int RoomIdOf(const Run& run) { return run.RoomIds.at(static_cast<size_t>(run.Room)); }
RoomType KindOf(const Run& run) { return run.Rooms.at(static_cast<size_t>(run.Room)).RoomType; }
bool IsLastRoom(const Run& run) { return run.Room + 1 == std::ssize(run.Rooms); }
// Decides whether a room must be fought: LeaveRoom lets the player out of the other kinds without
// an EndFight, and they hold neither soul nor drops.
bool HasEnemies(const Run& run) {
  auto kind = KindOf(run);
  return kind == RoomType::Battle || kind == RoomType::Boss || kind == RoomType::Invasion;
}

// A client that hasn't heard the answer repeats its call, and gets the same answer again.
template <class Request, void (*Act)(Player&, const Request&, typename Request::Response&)>
void ActOnce(Player& player, const Request& request, typename Request::Response& response) {
  // The call's name and its whole request make up the key, and only the latest act is kept. If Act
  // throws, nothing is stored, so a refused call is tried afresh. Two intended calls with equal
  // text would count as one; that is why StartRoom clears the record for each room and a rerolled
  // board gets a new key.
  auto text = Request::ApiName + ToJson(request);
  if (auto& last = player.account.LastRunAct; last.Request == text) {
    response = FromJson<typename Request::Response>(last.Response);
    return;
  }
  Act(player, request, response);
  player.account.LastRunAct = {text, ToJson(response)};
}

// ── Entry ──

// Rooms that the run has had least often go first.
Row<StageMaster> PickRoom(const Run& run, const std::vector<Row<StageMaster>>& rooms) {
  // RoomIds holds the rooms laid out so far. If room 101 is already in it and the choice is 101 or
  // 102, the fewest is 0, so 102 weighs 1 and 101 weighs 0. The list must not be empty, as its
  // least element is read.
  auto timesHad = [&](auto& room) { return std::ranges::count(run.RoomIds, room->RoomId); };
  auto fewest = timesHad(*std::ranges::min_element(rooms, {}, timesHad));
  return Dice::Pick(
      rooms, [&](auto& room) { return std::ranges::count(run.RoomIds, room.RoomId) == fewest ? 1 : 0; });
}

// One of the alternatives for each room of each map.
void LayOut(Run& run) {
  // The map sorts its keys by stage and then by sequence, so the rooms are added in the order of
  // play, whatever the order of the table.
  std::map<std::pair<int, int>, std::vector<Row<StageMaster>>> places;
  for (auto& row : StageMaster::Where<&StageMaster::WorldId>(run.WorldId))
    places[{row->StageId, row->Sequence}].push_back(row);
  for (auto& [place, rows] : places) {
    auto row = PickRoom(run, rows);
    run.Rooms.push_back({static_cast<uint8_t>(place.first), static_cast<uint8_t>(place.second),
                         ParseEnum<RoomType>(row->RoomType, RoomType::Battle)});
    // Added after each pick, since the next PickRoom counts on it.
    run.RoomIds.push_back(row->RoomId);
  }
  Demand(!run.Rooms.empty(), ErrorCode::ERROR_NOT_FOUND_WORLD_PROTOTYPE);
}

int RerollsOf(const Player& player) {
  int rerolls = GlobalConfigMaster::GetInt("RelicShopRefreshNormalCount", 0);
  if (!player.account.SeasonPass.OpenPaidPass) return rerolls;
  // The first enabled buff with a positive count decides; buffs don't add up. With 1 from the
  // config and a buff of 2 the run gets 3.
  for (auto& buff : ShopProductBuffMaster::GetList())
    if (buff->Enable && buff->SoulSkillResetCount > 0) return rerolls + buff->SoulSkillResetCount;
  return rerolls;
}

// It has not begun, since the client never heard of it.
bool IsWaiting(const Run* run) { return run && run->Room == 0 && !run->IsStarted; }

// The player goes elsewhere. Null where the run has cost nothing.
std::shared_ptr<AdmissionTicketPacket> GiveBackEntry(Player& player, const Run& run) {
  auto world = WorldMaster::GetOrDefault(run.WorldId);
  if (!world || run.IsPractice || world->NeedTicketCount == 0) return nullptr;
  // A negative count puts tickets back: a world that took 5 is settled with -5.
  return std::make_shared<AdmissionTicketPacket>(player.PayTicket(TicketOf(*world), -world->NeedTicketCount));
}

void Enter(Player& player, const Api::Battle::Ready::Request& request,
           Api::Battle::Ready::Response& response) {
  auto& world = Existing(WorldMaster::Get(request.WorldId), ErrorCode::ERROR_NOT_FOUND_WORLD_PROTOTYPE);
  // A copy of the pointer, which keeps the former run alive for the refund below.
  auto last = player.account.Run;
  // The same entry asked for again while its run waits: the rooms stay as they were, and nothing
  // is charged. Paying 0 serves to get the ticket's state for the reply.
  if (IsWaiting(last.get()) && last->WorldId == request.WorldId && last->IsPractice == request.IsPractice) {
    response.RoomLayout = last->Rooms;
    if (!request.IsPractice && world.NeedTicketCount > 0)
      response.UseTicket = std::make_shared<AdmissionTicketPacket>(player.PayTicket(TicketOf(world), 0));
    return;
  }
  Run run{.WorldId = world.World, .IsPractice = request.IsPractice};
  // Comes before any ticket moves, so that a world without rooms is refused at no cost.
  LayOut(run);
  // The refund goes first, so the returned tickets can pay for this entry. Where this one costs
  // something, its ticket takes the place of the refunded one in the reply.
  if (IsWaiting(last.get())) response.UseTicket = GiveBackEntry(player, *last);
  if (auto paid = request.IsPractice ? nullptr : PayEntry(player, world)) response.UseTicket = paid;
  // Both begin with the world's soul and then part: EndFight adds to each by its own rule, and
  // PayRelic takes from the points alone.
  run.Soul = run.Points = world.StartSoul;
  run.ContinuesLeft = world.ContinueCount;
  run.RerollsLeft = RerollsOf(player);
  run.Luck = Dice::Range(1, INT32_MAX / 2);
  response.RoomLayout = run.Rooms;
  player.account.Run = std::make_shared<Run>(std::move(run));
}

// ── Relics ──

using Heroes = std::vector<BattleRevenantPacket>;

// What the party would hold after taking all that is on offer. Boards that are drawn together can't be used
// to take a relic more often than it has levels.
Relics RelicsInReach(const Run& run) {
  // A relic that the heroes begin with at level 1, that was picked once and that lies on one open
  // board is counted at level 3.
  std::map<int, int> levels(run.StartSkills.begin(), run.StartSkills.end());
  for (auto& skill : run.Skills) levels[skill.SkillId] += skill.Level;
  for (auto& board : run.Boards)
    for (int id : board.SelectableSkillIds) ++levels[id];
  Relics relics;
  for (auto [id, level] : levels) {
    // Each entry is an object made for this list, so setting its level changes nothing in the run.
    relics.push_back(std::make_shared<DataHeroSkill>(HeroSkillMaster::First<&HeroSkillMaster::id>(id)));
    relics.back()->Level = level;
  }
  return relics;
}

// Some offers of the relic shop are raised: then each of their relics has at least that grade.
int RollGrade(BattleSkillGetCauseType cause) {
  using enum BattleSkillGetCauseType;
  if (cause == EnterSpecialRoom || cause == DeathCall) return 0;
  // A throw of 1 to 3 gives grade 3, 4 to 15 gives grade 2, and the rest leave the offer unraised.
  // The two causes above return before the throw and so use up no luck.
  int luck = Dice::Range(1, 100);
  return luck <= 3 ? 3 : luck <= 15 ? 2 : 0;
}

// Fewer where the group has no more of that grade.
std::vector<int> DrawRelics(const Run& run, int skillGroup, int count, int grade) {
  // The draw itself knows nothing of the grade, so a raised offer is drawn up to 100 times and
  // filtered. For three relics of grade 2, a draw with grades 1, 2 and 3 fills two places, and the
  // next draws seek the third without repeating an id. Unraised offers are drawn once.
  std::vector<int> ids;
  for (int tries = grade > 0 ? 100 : 1; tries > 0 && std::ssize(ids) < count; --tries)
    for (auto& relic : DataRelicProbMain(skillGroup, Dice::Range(1, INT32_MAX))
                           .Pick(RelicsInReach(run), count, run.Weapons))
      if (relic->Master->Grade >= grade && std::ssize(ids) < count &&
          std::ranges::count(ids, relic->Master->id) == 0)
        ids.push_back(relic->Master->id);
  return ids;
}

// The higher level where both heroes begin with a relic.
Counts StartSkillsOf(const Heroes& heroes) {
  Counts levels;
  for (auto& hero : heroes) {
    // A relic named twice by one hero counts as level 2. If the other hero names it once, the
    // result is 2 and not 3.
    Counts own;
    if (auto row = RevenantMaster::GetOrDefault(hero.RevenantId))
      for (auto* key : {&row->StartHeroSkill1, &row->StartHeroSkill2, &row->StartHeroSkill3,
                        &row->StartHeroSkill4, &row->StartHeroSkill5})
        if (!key->empty()) ++own[Existing(HeroSkillMaster::GetOrDefault(*key)).id];
    for (auto& [id, level] : own) levels[id] = std::max(levels[id], level);
  }
  return levels;
}

// Null where the group has nothing to offer.
SelectSkillBoardPacket* OfferOfGrade(int grade, Run& run, BattleSkillGetCauseType cause, int skillGroup,
                                     int eventId) {
  auto size = SelectSkillConditionMaster::GetOrDefault(skillGroup);
  if (!size || size->Count == 0) return nullptr;
  // The key is used up even if no board comes of it, so no two boards of a run share one.
  SelectSkillBoardPacket board{.UniqueKey = ++run.LastBoardKey,
                               .CauseType = cause,
                               .EventId = eventId,
                               .GradeUp = grade,
                               .PickCount = size->SelectLimit};
  board.SelectableSkillIds = DrawRelics(run, skillGroup, size->Count, grade);
  // A raised offer that can't be filled is drawn again as a plain one. The second call has grade 0
  // and can't get here again, so this ends after one step.
  if (grade > 0 && std::ssize(board.SelectableSkillIds) < size->Count)
    return OfferOfGrade(0, run, cause, skillGroup, eventId);
  if (board.SelectableSkillIds.empty()) return nullptr;
  // Reroll needs the group later, and the board itself doesn't carry it.
  run.BoardGroups[board.UniqueKey] = skillGroup;
  // The pointer holds only until Boards changes again.
  return &run.Boards.emplace_back(std::move(board));
}

// The way to a new board on entry and after a fight. Reroll skips it, because it keeps the grade
// of the board it replaces.
SelectSkillBoardPacket* Offer(Run& run, BattleSkillGetCauseType cause, int skillGroup, int eventId = 0) {
  return OfferOfGrade(RollGrade(cause), run, cause, skillGroup, eventId);
}

// The iterator is lost when Boards grows or shrinks, so Reroll looks its board up anew after each
// such step.
std::vector<SelectSkillBoardPacket>::iterator BoardOf(Run& run, int key) {
  auto board = std::ranges::find(run.Boards, key, &SelectSkillBoardPacket::UniqueKey);
  Demand(board != run.Boards.end(), ErrorCode::ERROR_INVALID_NOT_FOUND_SKILL_BOARD);
  return board;
}

// Relics cost points only in the fights of the tower.
void PayRelic(Run& run, const HeroSkillMaster& relic) {
  if (TypeOf(WorldOf(run)) != E_WorldType::Durirude || !HasEnemies(run)) return;
  int price = DataRelicPriceTable("SkillPriceByGrade").GetPrice(relic.Grade, 1).Point;
  Demand(run.Points >= price, ErrorCode::ERROR_NOT_ENOUGHT_DURIRUDE_POINT);
  run.Points -= price;
}

void PickRelics(Player& player, const Api::Battle::PickSkill::Request& request,
                Api::Battle::PickSkill::Response& response) {
  auto& run = RunOf(player);
  auto board = BoardOf(run, request.BoardKey);
  // Taking fewer than allowed is fine, even none: the board is used up all the same.
  Demand(std::ssize(request.PickupSkillIds) <= board->PickCount, ErrorCode::ERROR_MISS_MATCH_PICK_UP_COUNT);
  for (int id : request.PickupSkillIds) {
    Demand(std::ranges::count(board->SelectableSkillIds, id) > 0, ErrorCode::ERROR_NOT_SELECT_SKILL_ID);
    auto& relic = Existing(HeroSkillMaster::First<&HeroSkillMaster::id>(id));
    PayRelic(run, relic);
    // A relic already picked in this run rises by one level; a new one enters at level 1 with its
    // grade.
    auto held = std::ranges::find(run.Skills, id, &BattleSkillPacket::SkillId);
    if (held != run.Skills.end())
      ++held->Level;
    else
      run.Skills.push_back({id, 1, static_cast<uint8_t>(relic.Grade)});
  }
  // Only after the loop, which still reads the board. A picked relic then counts through Skills
  // and no longer through the board.
  run.Boards.erase(board);
  response.PossessedSkills = run.Skills;
  response.DurirudePoint = run.Points;
}

// The new board has a key of its own: so a repeated call is told from the next one.
void Reroll(Player& player, const Api::Battle::RerollSkill::Request& request,
            Api::Battle::RerollSkill::Response& response) {
  auto& run = RunOf(player);
  // A copy, as the new offer is appended to Boards and may move its elements.
  auto board = *BoardOf(run, request.BoardKey);
  Demand(run.RerollsLeft > 0, ErrorCode::ERROR_NOT_ENOUGHT_REROLL_COUNT);
  --run.RerollsLeft;
  // Emptied before the draw, or RelicsInReach would count the old relics as taken and might keep
  // them from being offered again.
  BoardOf(run, board.UniqueKey)->SelectableSkillIds.clear();
  // The fresh board is appended, copied, removed from the end and then written over the old one,
  // so the boards keep their order. If the group yields nothing, the copy goes back with its
  // former relics and key.
  if (auto* fresh = OfferOfGrade(board.GradeUp, run, board.CauseType, run.BoardGroups[board.UniqueKey],
                                 board.EventId)) {
    board = *fresh;
    run.Boards.pop_back();
  }
  *BoardOf(run, request.BoardKey) = board;
  response.SelectableSkill = std::make_shared<SelectSkillBoardPacket>(board);
  response.RemainCount = run.RerollsLeft;
}

// ── Rooms ──

int RollSoul(const Run& run) {
  // A world of another type, or a room without a row, holds no soul. The result is kept in
  // RoomSoul, so starting the room again doesn't roll anew.
  int room = RoomIdOf(run);
  switch (TypeOf(WorldOf(run))) {
    case E_WorldType::Gloomrift: {
      auto row = GloomriftRoomMaster::First<&GloomriftRoomMaster::RoomId>(room);
      return row ? Dice::Range(row->SoulMin, row->SoulMax) : 0;
    }
    case E_WorldType::Storehouse: {
      auto row = StorehouseRoomMaster::First<&StorehouseRoomMaster::RoomId>(room);
      return row ? row->Soul : 0;
    }
    default:
      return 0;
  }
}

// By relics.
int SoulOnEntry(const Run& run) {
  // A relic with a Param1 of 5 at level 3 brings 15. The sum goes to FoundSoul and isn't part of
  // the run's soul until the next fight ends.
  int soul = 0;
  for (auto& skill : run.Skills) {
    auto row = HeroSkillMaster::First<&HeroSkillMaster::id>(skill.SkillId);
    if (row->SkillType == EnumName(E_HeroSkillType::RoomEnterGetCoin)) soul += row->Param1 * skill.Level;
  }
  return soul;
}

// What waits in a room without enemies.
void OfferOnEntry(Run& run) {
  int room = RoomIdOf(run);
  if (KindOf(run) == RoomType::Relic) {
    if (auto row = SelectSkillRelicRoomMaster::First<&SelectSkillRelicRoomMaster::RoomId>(room))
      Offer(run, BattleSkillGetCauseType::EnterRelicRoom, row->SkillGroupID);
  }
  if (KindOf(run) == RoomType::Special) {
    // The client draws among a room's events and doesn't tell, so each has only one.
    auto event = SpecialRoomConfigMaster::First<&SpecialRoomConfigMaster::RoomId>(room);
    // A room without an event, or one whose event isn't in this table, gets no offer.
    auto dog = event ? PomeranianMaster::GetOrDefault(event->EventId) : nullptr;
    if (dog) Offer(run, BattleSkillGetCauseType::EnterSpecialRoom, dog->SkillGroupID, dog->Id);
  }
}

void LoadOffers(Run& run, Account& account) {
  // Without a board the wish stays in the account for a later room; with one it is used up. A
  // board of 4, 7 and 9 becomes 12, 7 and 9 for a wished 12, and a board that has 12 already is
  // left alone. OfferOfGrade keeps no empty boards, so there is a first relic to replace.
  if (account.LoadedRelic.empty() || run.Boards.empty()) return;
  int id = Existing(HeroSkillMaster::Get(std::exchange(account.LoadedRelic, {}))).id;
  for (auto& board : run.Boards)
    if (std::ranges::count(board.SelectableSkillIds, id) == 0) board.SelectableSkillIds.front() = id;
}

// The same room can be started again, by a client that was away.
void StartRoom(Player& player, const Api::Battle::Start::Request& request,
               Api::Battle::Start::Response& response) {
  auto& run = RunOf(player);
  Demand(!request.BattleRevenants.empty(), ErrorCode::ERROR_INVALID_TEAM_MEMBER_DATA);
  // The result isn't used: the lookup is made for its check, before the run is changed.
  for (auto& hero : request.BattleRevenants) player.Hero(hero.RevenantIdx);
  // Renewed at every start, a repeated one included, as draws depend on the weapons of the heroes
  // who are there now.
  run.Weapons.clear();
  for (auto& hero : request.BattleRevenants)
    if (auto stage = RevenantMaster::GetOrDefault(hero.RevenantId)) run.Weapons.push_back(stage->WeaponType);
  // What is rolled inside is rolled once per room and kept in the run. A repeated start skips it
  // and is told the same values.
  if (!std::exchange(run.IsStarted, true)) {
    // An act in this room may have the same text as the last one in the room before, and would
    // otherwise get that one's answer.
    player.account.LastRunAct = {};
    // A game that was closed asks more often, which must not change its luck.
    Dice::Seed(run.Luck);
    run.Luck = Dice::Range(1, INT32_MAX);  // the next room's: neighbouring seeds would throw much alike
    // Must be set before OfferOnEntry, whose draws count these levels.
    run.StartSkills = StartSkillsOf(request.BattleRevenants);
    run.FoundSoul += SoulOnEntry(run);
    // Boards left unused in the room before lapse here, before this room adds its own.
    run.Boards.clear();
    run.RoomSoul = HasEnemies(run) ? RollSoul(run) : 0;
    bool hasDrops = HasEnemies(run) && !run.IsPractice && TypeOf(WorldOf(run)) != E_WorldType::Durirude;
    run.RoomDrops = hasDrops ? Dice::Range(0, 2) : 0;
    OfferOnEntry(run);
    LoadOffers(run, player.account);
  }
  auto& room = run.Rooms[static_cast<size_t>(run.Room)];
  response.RoomID = RoomIdOf(run);
  response.StageSequence = room.StageNum;
  response.RoomSequence = room.RoomNum;
  response.GainSoul = run.RoomSoul;
  response.FieldDropCount = run.RoomDrops;
  response.ContinueCount = run.ContinuesLeft;
  response.RecallCount = run.RerollsLeft;
  response.SelectableSkills = run.Boards;
}

int SoulLevelOf(int soul) {
  // The list must rise by level. If level 1 has a GainExp of 10 and level 2 one of 20, a soul of 9
  // gives level 1, 10 gives 2 and 30 gives 3. Beyond the last row the last level stays.
  int level = 0, needed = 0;
  for (auto& row : SoulLevelMaster::GetList()) {
    if (soul < needed) break;
    level = row->Level;
    needed += row->GainExp;
  }
  return level;
}

// With what relics add to it. The client tells what penalties have left of the room's, as only it knows them;
// in a run that begins with soul it tells of that instead.
int GainedSoul(const Run& run, const BattleInfoPacket& report) {
  // With 40 in the room, a report of 30 counts as 30, one of 55 is cut to 40, and one of 0 counts
  // as not told and gives the full 40. The rates of the relics are added up and applied once: a
  // total of 0.5 turns 30 into 45.
  bool isTold = report.GainPoint > 0 && WorldOf(run).StartSoul == 0;
  int soul = isTold ? std::min(report.GainPoint, run.RoomSoul) : run.RoomSoul;
  float rate = 0;
  for (auto& skill : run.Skills) {
    auto row = HeroSkillMaster::First<&HeroSkillMaster::id>(skill.SkillId);
    if (row->SkillType == EnumName(E_HeroSkillType::ExtraSoul)) rate += ConvertIntToRate(row->Param1);
  }
  return soul + MathfExt::RoundUpToInt(rate * static_cast<float>(soul));
}

int TowerPoints(const Run& run, const BattleInfoPacket& report) {
  // The room's row sets the terms, and the report brings the time and the hits taken. A world
  // without a tower row deducts nothing per hit.
  auto row = StageMaster::First<&StageMaster::WorldId, &StageMaster::RoomId>(run.WorldId, RoomIdOf(run));
  auto tower = DurirudeMaster::GetOrDefault(run.WorldId);
  return DataStageRoomBattle(row)
      .GetBattlePoint(static_cast<float>(report.PlayTime), report.HitCount,
                      tower ? tower->BehitReducePoint : 0)
      .Points;
}

void OfferAfterFight(Run& run, int levelBefore) {
  // Expects the run's soul to be raised already. A fight that lifts it from level 2 to 4 brings
  // one board for level 3 and one for level 4, where the table has them.
  int room = RoomIdOf(run);
  auto type = TypeOf(WorldOf(run));
  bool isBoss = KindOf(run) == RoomType::Boss;
  if (type == E_WorldType::Gloomrift) {
    using Group = GloomriftSkillGroupSoulLevelMaster;
    for (int level = levelBefore + 1; level <= SoulLevelOf(run.Soul); ++level)
      if (auto row = Group::First<&Group::World, &Group::SoulLevel>(run.WorldId, level))
        Offer(run, BattleSkillGetCauseType::SoulLevelUp, row->SkillGroupID);
  }
  if (type == E_WorldType::Durirude) {
    if (auto row = SelectSkillRoomClearMaster::First<&SelectSkillRoomClearMaster::RoomId>(room))
      Offer(run, isBoss ? BattleSkillGetCauseType::ClearBossRoom : BattleSkillGetCauseType::ClearBattleRoom,
            row->SkillGroupId);
  }
  // The last room has no way on, so nothing is offered after its boss.
  if (!isBoss || IsLastRoom(run)) return;
  auto event = BossRoomAfterEventMaster::First<&BossRoomAfterEventMaster::Roomid>(room);
  if (auto call = event ? DeathCallMaster::GetOrDefault(event->BossEventId) : nullptr)
    Offer(run, BattleSkillGetCauseType::DeathCall, call->SkillGroupID, call->Id);
}

// A boss is an enemy, too. Whoever leads a room of bosses is one, also where the client counts it among the others.
void NoteKills(Player& player, const BattleInfoPacket& report, bool hasWonBossRoom) {
  player.Note("Kill", report.MonsterKillCount + report.BossKillCount);
  // The flag counts as 1: a boss room won with no boss reported still notes one, and a report of
  // two stays two.
  player.Note("KillBoss", std::max<int>(report.BossKillCount, hasWonBossRoom));
}

void EndFight(Player& player, const Api::Battle::End::Request& request,
              Api::Battle::End::Response& response) {
  auto& run = RunOf(player);
  auto& report = request.BattleInfo;
  Demand(run.IsStarted, ErrorCode::ERROR_INVALID_ROOM_STATE);
  // Books the fight once; a repeated call only gets the boards and points as they stand.
  // HasEnemies is asked first, so a room without enemies is never marked as fought.
  if (HasEnemies(run) && !std::exchange(run.IsFought, true)) {
    // Taken before the soul grows, as OfferAfterFight compares the two levels.
    int levelBefore = SoulLevelOf(run.Soul);
    run.Soul += GainedSoul(run, report) + std::exchange(run.FoundSoul, 0);
    run.Drops += run.RoomDrops;
    if (TypeOf(WorldOf(run)) == E_WorldType::Durirude) run.Points += TowerPoints(run, report);
    OfferAfterFight(run, levelBefore);
    NoteKills(player, report, KindOf(run) == RoomType::Boss);
  }
  response.SelectableSkills = run.Boards;
  response.DurirudePoint = run.Points;
}

// ── The way out ──

// One thing of those that the world shows for each drop; those of a kind make one stack.
Rewards GiveDrops(Player& player, const Run& run) {
  Rewards rewards;
  auto set = RewardMaster::Where<&RewardMaster::GroupKey>(ShownRewards(WorldOf(run)));
  // Experience weighs nothing and is never drawn. If the set holds nothing else, the draw gives
  // null and the loop ends.
  auto isThing = [](auto& row) { return row.RewardType == EnumName(RewardType::Exp) ? 0 : 1; };
  std::vector<Gift> gifts;
  for (int i = 0; i < run.Drops && !run.IsPractice; ++i) {
    auto row = Dice::Pick(set, isThing);
    if (!row) break;
    Stack(gifts, GiftOf(*row));
  }
  // Given only when all draws are done, so three drops of one kind make one reward of three.
  for (auto& gift : gifts) player.Give(rewards, CauseType::FieldDrop, gift);
  return rewards;
}

// In percent, for heroes and weapons that the tower asks for.
int TowerBonus(const Run& run, const Heroes& heroes) {
  auto tower = DurirudeMaster::GetOrDefault(run.WorldId);
  // The bonus needs two different heroes; a party of one, or the same hero listed twice, gets
  // none.
  if (!tower || heroes.size() < 2 || heroes[0].RevenantIdx == heroes[1].RevenantIdx) return 0;
  auto wanted = Split(tower->RecommandCharacter, ';'), weapons = Split(tower->RecommandWeapon, ';');
  int heroBonus = 0, weaponBonus = 0;
  for (auto& hero : heroes) {
    auto& stage = Existing(RevenantMaster::Get(hero.RevenantId));
    if (std::ranges::count(wanted, std::to_string(stage.GroupKey)) > 0) heroBonus += tower->CharacterBonus;
    if (std::ranges::count(weapons, std::string(stage.WeaponType)) > 0) weaponBonus += tower->WeaponBonus;
  }
  // The table counts in tenths of a percent, and each sum is cut to whole percents by itself. Two
  // wanted heroes at 150 give 30 and one wanted weapon at 75 gives 7, together 37: 500 points then
  // bring 185 more.
  return heroBonus / 10 + weaponBonus / 10;
}

// False if the floor was cleared before in this season.
bool NoteTowerScore(Player& player, const Run& run, int64_t playTime) {
  auto& tower = player.account.Tower;
  auto record = std::ranges::find(tower, run.WorldId, &ClearDurirudeWorldPacket::WorldId);
  bool isFirst = record == tower.end();
  // A new record begins with this climb's time. Beginning with 0, it would keep 0 as its best for
  // good, since the smaller time wins.
  if (isFirst) record = tower.insert(record, {.BestPlayTime = playTime, .WorldId = run.WorldId});
  record->BestScore = std::max(record->BestScore, run.Points);
  record->BestPlayTime = std::min(record->BestPlayTime, playTime);
  return isFirst;
}

// For the first visits to a mode that has just opened.
void SendProvisions(Player& player, WorldType mode) {
  constexpr int elixir = 20;
  player.SendMail(MailType::System, "MAIL_PROVISIONS_" + ToUpper(EnumName(mode)),
                  {{RewardType::AdmissionTicket, static_cast<int>(AdmissionTicketType::Elixir), elixir}});
  // Relies on SendMail having put the new mail at the end of the list.
  player.account.Mails.back().Message = "MAIL_PROVISIONS_TEXT";
}

void LeaveRoom(Player& player, const Api::Battle::ClearRoom::Request& request,
               Api::Battle::ClearRoom::Response& response) {
  auto& run = RunOf(player);
  // A room must have been started and, if it has enemies, fought to the end. So no room can be
  // skipped on the way to the rewards.
  Demand(run.IsStarted && (run.IsFought || !HasEnemies(run)), ErrorCode::ERROR_INVALID_ROOM_STATE);
  run.PlayTime += request.BattleInfo.PlayTime;
  if (!IsLastRoom(run)) {
    ++run.Room;
    // Back to the state in which StartRoom rolls a room. Soul, relics and drops go along.
    run.IsStarted = run.IsFought = false;
    response.ClearType = RoomClearType::RoomClear;
    return;
  }
  // The run leaves the account, while finished keeps it alive for the reckoning below.
  auto finished = std::exchange(player.account.Run, nullptr);
  auto& world = WorldOf(*finished);
  response.ClearType = RoomClearType::WorldClear;
  NoteStars(player, world, request.GainStars);  // in practice, too: the client keeps them after each clear
  if (finished->IsPractice) return;
  if (TypeOf(world) == E_WorldType::Zedizev) CountEntry(player, world);
  bool isFirst = NoteClear(player, world), isTower = TypeOf(world) == E_WorldType::Durirude;
  if (isTower) {
    response.DurirudeBonusPoint =
        finished->Points * TowerBonus(*finished, request.BattleInfo.BattleRevenants) / 100;
    // Added before the score is noted, so the record contains the bonus. For the tower,
    // NoteTowerScore then replaces isFirst: it asks for this season's record and not for the first
    // clear ever.
    finished->Points += response.DurirudeBonusPoint;
    isFirst = NoteTowerScore(player, *finished, finished->PlayTime);
  }
  if (isFirst) {
    response.ClearType = RoomClearType::WorldFirstClear;
    response.NewTeam = OpenMode(player, world.World);
    if (response.NewTeam) SendProvisions(player, response.NewTeam->TeamType);
  }
  // In the order in which the client takes them in: each tells the total after it. A climb costs nothing, so the
  // tower pays each floor once a season.
  if (!isTower) response.WorldClearRewards = player.GiveSet(CauseType::WorldClear, ShownRewards(world));
  if (isFirst)
    response.WorldFirstClearRewards = player.GiveSet(CauseType::WorldFirstClear, world.FirstClearReward);
  response.FieldDropRewards = GiveDrops(player, *finished);
  response.NewPopupProducts = player.Offer(PurchaseLimitType::WorldClearSuccess, world.World);
}

void Lose(Player& player, const Api::Battle::DefeatToBattle::Request& request,
          Api::Battle::DefeatToBattle::Response& response) {
  // Called for its check alone: without a run there is nothing to lose.
  RunOf(player);
  auto lost = std::exchange(player.account.Run, nullptr);
  // Once a room is fought, EndFight has noted its kills, and they must not count twice.
  if (lost->IsStarted && !lost->IsFought) NoteKills(player, request.BattleInfo, false);
  NoteStars(player, WorldOf(*lost), request.GainStars);
  if (lost->IsPractice) return;
  // EndFight adds a room's drops when its fight ends, so those of the room that was lost are not
  // among them.
  response.FieldDropRewards = GiveDrops(player, *lost);
  response.NewPopupProducts = player.Offer(PurchaseLimitType::WorldClearFailed, lost->WorldId);
}

// Nothing is paid or noted. Without a run it does nothing, so it can be repeated freely.
void GiveUp(Player& player, const Api::Battle::GiveUp::Request&, Api::Battle::GiveUp::Response&) {
  player.account.Run = nullptr;
}

void Continue(Player& player, const Api::Battle::Continue::Request& request,
              Api::Battle::Continue::Response& response) {
  auto& run = RunOf(player);
  Demand(run.ContinuesLeft-- > 0, ErrorCode::ERROR_NOT_ENOUGHT_REVAVAL_COUNT);
  // Counts continues by ad for the whole day and apart from ContinuesLeft, which belongs to the
  // run. An ad needs both; moonstones need only the run's.
  auto& byAd = player.account.LeftToday.GloomriftContinueCountByAd;
  if (request.ActionType == SpecificActionType::Ad) {
    Demand(byAd > 0, ErrorCode::ERROR_NOT_ENOUGHT_REVAVAL_COUNT);
    --byAd;
  } else {
    Demand(request.ActionType == SpecificActionType::Moonstone, ErrorCode::SYSTEM_INVALID_TYPE);
    player.Pay(GoodsType::Moonstone, GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueMoonstone, 10));
  }
  // The count told is the day's rest of continues by ad, also where moonstones paid.
  response.RemainCount = byAd;
  response.MoonStone = static_cast<decltype(response.MoonStone)>(player.account.Goods.MoonStone);
}

void ClearTrial(Player& player, const Api::Battle::BattleExperienceClearWorld::Request& request,
                Api::Battle::BattleExperienceClearWorld::Response& response) {
  auto& event = Existing(RevenantRegularEventMaster::Get(request.EventId));
  response.EventId = event.Id;
  response.WorldId = event.WorldID;
  // The clear is noted each time, but the reward comes once per event: later calls end below with
  // the ids and no rewards.
  NoteClear(player, Existing(WorldMaster::Get(event.WorldID)));
  auto& paid = player.account.Trials;
  if (std::ranges::count(paid, event.Id) > 0) return;
  paid.push_back(event.Id);
  response.Rewards = player.GiveSet(CauseType::WorldClear, event.BattleExperienceReward);
}

}  // namespace

// ActOnce wraps the acts that would take effect again if repeated. The others guard themselves:
// Enter by the waiting run, StartRoom by IsStarted, EndFight by IsFought and ClearTrial by its
// list of paid events.
void AddBattleAnswers(Answers& answers) {
  answers.Add(&Enter);
  answers.Add(&StartRoom);
  answers.Add(&ActOnce<Api::Battle::PickSkill::Request, &PickRelics>);
  answers.Add(&ActOnce<Api::Battle::RerollSkill::Request, &Reroll>);
  answers.Add(&EndFight);
  answers.Add(&ActOnce<Api::Battle::ClearRoom::Request, &LeaveRoom>);
  answers.Add(&ActOnce<Api::Battle::DefeatToBattle::Request, &Lose>);
  answers.Add(&GiveUp);
  answers.Add(&ActOnce<Api::Battle::Continue::Request, &Continue>);
  answers.Add(&ClearTrial);
}

}  // namespace Sandbox

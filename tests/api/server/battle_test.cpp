/*
 * Exercises the server's side of a run by calling its endpoints directly: Ready opens it, Start
 * enters a room, End closes the fight and offers relics, and ClearRoom moves on or pays out. The
 * fixture's rows are chosen so that costs, souls and rewards can be worked out by hand. Where a
 * test needs a rare state, it writes it into account().Run between two calls. The tests also pin
 * down which calls are refused out of order and that a repeated call is not charged or paid twice.
 */
#include "api/battle/battle_endpoints.h"
#include "api/durirude/durirude_endpoints.h"
#include "api/world/world_endpoints.h"
#include "master/hero_masters.h"
#include "master/mode_masters.h"
#include "master/room_masters.h"
#include "master/run_masters.h"
#include "master/skill_masters.h"
#include "support/game_server_test.h"

namespace Sandbox {
namespace {

using testing::ElementsAre;

class BattleTest : public GameServerTest {
 protected:
  // A battle that raises the soul level once, a relic room and a boss.
  BattleTest() {
    rows.Add<RevenantMaster>({.id = 11, .GroupKey = 1, .WeaponType = "Sword"});
    // The account begins with two heroes of the same id, which Start sends along and the sweep
    // test sends away.
    rows.Add<AccountInitialRewardMaster>({.Id = 1, .RewardType = "Revenant", .param1 = "11"});
    rows.Add<AccountInitialRewardMaster>({.Id = 2, .RewardType = "Revenant", .param1 = "11"});
    // Twelve tickets pay for two entries of 5, leaving 7 and then 2, so a third paid entry is
    // refused. Practice takes none, which lets tests loop over many runs.
    rows.Add<AdmissionTicketMaster>({.Id = 1, .TicketType = "Elixir", .MaxCount = 12, .ChargingTime = 600});
    rows.Add<WorldMaster>({.World = 101,
                           .GroupId = 1,
                           .WorldType = "Gloomrift",
                           .ContinueCount = 1,
                           .NeedTicketCount = 5,
                           .FirstClearReward = 90,
                           .DisplayItemIds = 91});
    int id = 0;
    for (auto* type : {"Battle", "Relic", "Boss"}) {
      // One id links the rows of a step: room 501 goes with Skill1, 502 with Skill2 and 503 with
      // Skill3. The three relics have equal rates in skill group 3.
      ++id;
      rows.Add<StageMaster>({.Id = id,
                             .StageId = 1,
                             .WorldId = 101,
                             .WorldType = "Gloomrift",
                             .RoomId = 500 + id,
                             .Sequence = id,
                             .RoomType = type});
      // The upper bound is not reached itself, so 10 and 11 make every room give exactly 10 souls.
      rows.Add<GloomriftRoomMaster>({.Id = id, .RoomId = 500 + id, .SoulMin = 10, .SoulMax = 11});
      rows.Add<HeroSkillMaster>({.id = id, .HeroSkillId = fmt::format("Skill{}", id), .MaxLevel = 2});
      rows.Add<BattleSkillDropRuleMaster>({.Id = id, .SkillGroupID = 3, .HeroSkill = id, .rate = 1});
    }
    // A board shows two relics and lets one be taken.
    rows.Add<SelectSkillConditionMaster>({.SkillGroupID = 3, .Count = 2, .SelectLimit = 1});
    rows.Add<SelectSkillRelicRoomMaster>({.Id = 1, .RoomId = 502, .SkillGroupID = 3});
    // The 10 souls of the first room are just enough for level 2, which has an offer. There is no
    // level 3 here, so later souls bring no further board.
    rows.Add<SoulLevelMaster>({.Level = 1, .GainExp = 10});
    rows.Add<SoulLevelMaster>({.Level = 2, .GainExp = 20});
    rows.Add<GloomriftSkillGroupSoulLevelMaster>({.Id = 1, .World = 101, .SoulLevel = 2, .SkillGroupID = 3});
    rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
    rows.Add<RewardMaster>(
        {.Id = 1, .GroupKey = 90, .AssetId = 1, .RewardType = "Goods", .param2 = 500, .param3 = 500});
    rows.Add<RewardMaster>(
        {.Id = 2, .GroupKey = 91, .AssetId = 1, .RewardType = "Goods", .param2 = 7, .param3 = 7});
    rows.Add<ItemMaster>({.id = 3, .ItemType = "AccountExp"});
    rows.Add<RewardMaster>(
        {.Id = 3, .GroupKey = 91, .AssetId = 3, .RewardType = "Exp", .param2 = 50, .param3 = 50});
    // The 50 experience of a clear passes the 40 of level 1, leaving 10, and the new level pays
    // group 90 as well.
    rows.Add<UserLevelTableMaster>({.Level = 1, .GainExp = 40});
    rows.Add<UserLevelTableMaster>({.Level = 2, .GainExp = 100, .RewardGroup = 90});
    // Signing in comes last, once the rows for the heroes and tickets an account begins with are
    // in place.
    SignIn();
  }

  auto Start() {
    Api::Battle::Start::Request request;
    for (auto& hero : account().Heroes)
      request.BattleRevenants.push_back({.RevenantIdx = hero.RevenantIdx, .RevenantId = 11});
    return Call(request);
  }
  static auto Leave(std::deque<bool> stars = {}) {
    return Call(Api::Battle::ClearRoom::Request{.GainStars = stars});
  }
  // Stops after the boss has been beaten but before the room is left, so that the caller can look
  // at the reply to the final Leave.
  void PlayThrough() {
    Call(Api::Battle::Ready::Request{.WorldId = 101});
    for (int room = 0; room < 2; ++room) {
      Start();
      Call(Api::Battle::End::Request());
      EXPECT_EQ(Leave()->ClearType, RoomClearType::RoomClear);
    }
    Start();
    Call(Api::Battle::End::Request());
  }
};

TEST_F(BattleTest, BoardsThatComeTogetherOfferNoRelicMoreOftenThanItHasLevels) {
  // Levels 2, 3 and 4 now all have an offer, and going through them takes 10 + 20 + 1 = 31 souls.
  // The 100 set below therefore bring three boards at once, with six places for three relics of
  // two levels each. Drawing each board without regard to the others could show a relic three
  // times.
  for (int level = 3; level <= 4; ++level) {
    rows.Add<SoulLevelMaster>({.Level = level, .GainExp = 1});
    rows.Add<GloomriftSkillGroupSoulLevelMaster>(
        {.Id = level, .World = 101, .SoulLevel = level, .SkillGroupID = 3});
  }
  // The draw is random, so one run would prove little.
  for (int run = 0; run < 10; ++run) {
    Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
    Start();
    // The souls are set after Start, which enters the room, and before End, which counts them.
    account().Run->RoomSoul = 100;
    std::vector<int> offered;
    auto end = Call(Api::Battle::End::Request());
    for (auto& board : end->SelectableSkills)
      offered.insert(offered.end(), board.SelectableSkillIds.begin(), board.SelectableSkillIds.end());
    EXPECT_GT(offered.size(), 4u);
    for (int relic : offered) EXPECT_LE(std::ranges::count(offered, relic), 2);
  }
}

TEST_F(BattleTest, WhatAHeroBeginsWithIsHeld) {
  auto& hero = const_cast<RevenantMaster&>(*RevenantMaster::Get(11));
  // Skill1 has two levels, and naming it twice uses up both. Nothing is left to offer, so the
  // boards have to make do with relics 2 and 3.
  hero.StartHeroSkill1 = hero.StartHeroSkill2 = "Skill1";
  for (int run = 0; run < 5; ++run) {
    Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
    Start();
    auto end = Call(Api::Battle::End::Request());
    for (auto& board : end->SelectableSkills) EXPECT_EQ(std::ranges::count(board.SelectableSkillIds, 1), 0);
    Call(Api::Battle::GiveUp::Request());
  }
}

TEST_F(BattleTest, SoulsFoundOnEnteringARoomLeadToOffers) {
  rows.Add<HeroSkillMaster>(
      {.id = 20, .HeroSkillId = "Penny", .SkillType = "RoomEnterGetCoin", .Param1 = 4, .MaxLevel = 2});
  Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
  // The relic is put in place before Start because it acts when a room is entered. It is held at
  // level 2.
  account().Run->Skills = {{20, 2, 1}};
  Start();
  // Penny has found 4 * 2 = 8 souls on entering, and 8 + 2 = 10. The 2 alone would bring no board,
  // so the one expected below proves that the found souls count towards the level.
  account().Run->RoomSoul = 2;  // ten lead to the next level
  EXPECT_EQ(Call(Api::Battle::End::Request())->SelectableSkills.size(), 1u);
}

TEST_F(BattleTest, ARoomDoesNotTellWhatALaterOneHolds) {
  for (int room : {501, 503}) {
    auto row = GloomriftRoomMaster::First<&GloomriftRoomMaster::RoomId>(room);
    // From 10 up to but not including 110 there are a hundred possible amounts for the first room
    // and for the boss.
    const_cast<GloomriftRoomMaster&>(*row).SoulMax = 110;
  }
  std::set<int> differences;
  for (int run = 0; run < 20; ++run) {
    Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
    int soul = Start()->GainSoul;
    Call(Api::Battle::End::Request());
    Leave();
    Start();
    // The relic room is left without End, which a fight would not allow.
    Leave();
    // Adding 100 keeps the remainder from being negative: 20 souls after 90 give -70, which
    // becomes 30. If the later amount followed from the first by a fixed step, all twenty runs
    // would give the same difference.
    differences.insert((Start()->GainSoul - soul + 100) % 100);
    Call(Api::Battle::GiveUp::Request());
  }
  EXPECT_GT(differences.size(), 10u);
}

TEST_F(BattleTest, ARaisedOfferHoldsNoLesserRelic) {
  // Relics 11 and 12 are of grade 2, 13 and 14 of grade 3. Two of grade 3 are enough to fill a
  // board raised that far, and 1000 levels keep them from running out.
  for (int id = 11; id <= 14; ++id) {
    rows.Add<HeroSkillMaster>(
        {.id = id, .HeroSkillId = fmt::format("Skill{}", id), .Grade = id <= 12 ? 2 : 3, .MaxLevel = 1000});
    rows.Add<BattleSkillDropRuleMaster>({.Id = id, .SkillGroupID = 3, .HeroSkill = id, .rate = 1});
  }
  // Each further level costs a single soul, so level 100 is reached with 10 + 20 + 97 = 127 souls
  // and the 1000 set below are plenty. The 99 boards make it all but certain that every kind of
  // raise turns up.
  for (int level = 3; level <= 100; ++level) {
    rows.Add<SoulLevelMaster>({.Level = level, .GainExp = 1});
    rows.Add<GloomriftSkillGroupSoulLevelMaster>(
        {.Id = level, .World = 101, .SoulLevel = level, .SkillGroupID = 3});
  }
  Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
  Start();
  account().Run->RoomSoul = 1000;
  std::set<int> grades;
  auto end = Call(Api::Battle::End::Request());
  for (auto& board : end->SelectableSkills) {
    grades.insert(board.GradeUp);
    EXPECT_EQ(board.SelectableSkillIds.size(), 2u);
    for (int relic : board.SelectableSkillIds)
      EXPECT_GE(HeroSkillMaster::First<&HeroSkillMaster::id>(relic)->Grade, board.GradeUp);
  }
  // An offer that is not raised has GradeUp 0, and a raise begins at grade 2, so 1 does not occur.
  EXPECT_THAT(grades, ElementsAre(0, 2, 3));
}

TEST_F(BattleTest, ARunFromItsEntryToItsRewards) {
  auto ready = Call(Api::Battle::Ready::Request{.WorldId = 101});
  EXPECT_EQ(ready->RoomLayout.size(), 3u);
  // 12 tickets less the 5 for the entry.
  EXPECT_EQ(ready->UseTicket->Amount, 7);
  // A room has to be entered before its fight can end, and the fight has to end before the room
  // can be left. The second refusal follows after Start.
  EXPECT_EQ(RefusalOf(Api::Battle::End::Request()), ErrorCode::ERROR_INVALID_ROOM_STATE);
  auto start = Start();
  EXPECT_EQ(start->RoomID, 501);
  EXPECT_EQ(start->GainSoul, 10);
  EXPECT_EQ(RefusalOf(Api::Battle::ClearRoom::Request()), ErrorCode::ERROR_INVALID_ROOM_STATE);
  auto boards = Call(Api::Battle::End::Request())->SelectableSkills;
  ASSERT_EQ(boards.size(), 1u);
  EXPECT_EQ(boards[0].CauseType, BattleSkillGetCauseType::SoulLevelUp);
  EXPECT_EQ(boards[0].SelectableSkillIds.size(), 2u);
  int chosen = boards[0].SelectableSkillIds[1];
  Api::Battle::PickSkill::Request pick{.BoardKey = boards[0].UniqueKey, .PickupSkillIds = {chosen}};
  EXPECT_EQ(Call(pick)->PossessedSkills.at(0).SkillId, chosen);
  // One relic may be taken from a board, so asking for the other afterwards finds the board gone.
  // Sending the same choice again is a different matter and is answered.
  pick.PickupSkillIds = {boards[0].SelectableSkillIds[0]};
  EXPECT_EQ(RefusalOf(pick), ErrorCode::ERROR_INVALID_NOT_FOUND_SKILL_BOARD);
  Leave();
  // A relic room makes its offer on entry, and it can be left with the offer unanswered.
  EXPECT_EQ(Start()->SelectableSkills.at(0).CauseType, BattleSkillGetCauseType::EnterRelicRoom);
  Leave();
  Start();
  Call(Api::Battle::End::Request());

  auto clear = Leave({true, false, true});
  EXPECT_EQ(clear->ClearType, RoomClearType::WorldFirstClear);
  EXPECT_EQ(clear->WorldFirstClearRewards.size(), 1u);
  // Coins, experience, and what the level reached by it gives.
  ASSERT_EQ(clear->WorldClearRewards.size(), 3u);
  EXPECT_EQ(clear->WorldClearRewards[2].CauseType, CauseType::AccountLevelup);
  EXPECT_EQ(account().Info.Exp, 10);
  // Drops are seven coins each, in one stack.
  auto dropped = account().Goods.Coin - (500 + 7 + 500);
  // The sum taken off is the first clear (500), the clear itself (7) and the new level (500). What
  // remains came from drops, which are random and may be none, in which case there is no stack
  // either.
  EXPECT_EQ(dropped % 7, 0);
  EXPECT_EQ(std::ssize(clear->FieldDropRewards), dropped > 0 ? 1 : 0);

  auto progress = Call(Api::World::GetClearWorldInfo::Request());
  EXPECT_THAT(progress->ClearWorldIds, ElementsAre(101));
  EXPECT_THAT(progress->GloomriftWorldGainStar.at(0).Data.at(0).GainStars, ElementsAre(true, false, true));
  PlayThrough();
  EXPECT_EQ(Leave()->ClearType, RoomClearType::WorldClear);
  // The second entry left 7 - 5 = 2 tickets, too few for a third.
  EXPECT_EQ(RefusalOf(Api::Battle::Ready::Request{.WorldId = 101}), ErrorCode::ERROR_NOT_ENOUGHT_STAMINA);
}

TEST_F(BattleTest, ARepeatedCallIsAnsweredAsTheFirstTimeAndPaysOnce) {
  Call(Api::Battle::Ready::Request{.WorldId = 101});
  Start();
  auto board = Call(Api::Battle::End::Request())->SelectableSkills.at(0);
  Api::Battle::PickSkill::Request pick{.BoardKey = board.UniqueKey,
                                       .PickupSkillIds = {board.SelectableSkillIds[0]}};
  // The relic stays at level 1 the second time. Were the choice carried out again, it would be at
  // 2.
  for (int times = 0; times < 2; ++times) EXPECT_EQ(Call(pick)->PossessedSkills.at(0).Level, 1);
  for (int room : {502, 503}) {
    // A second Leave gives the same answer without moving on, so the next Start enters 502 and
    // then 503 with no room skipped.
    for (int times = 0; times < 2; ++times) EXPECT_EQ(Leave()->ClearType, RoomClearType::RoomClear);
    EXPECT_EQ(Start()->RoomID, room);
  }
  Call(Api::Battle::End::Request());
  auto first = ToJson(*Leave());
  auto coins = account().Goods.Coin;
  EXPECT_EQ(ToJson(*Leave()), first);
  EXPECT_EQ(account().Goods.Coin, coins);

  // A new run ends the memory of the old one's last reply: leaving its first room before End is
  // refused, not answered with the earlier rewards.
  Call(Api::Battle::Ready::Request{.WorldId = 101});
  Start();
  EXPECT_EQ(RefusalOf(Api::Battle::ClearRoom::Request()), ErrorCode::ERROR_INVALID_ROOM_STATE);
}

TEST_F(BattleTest, ARunOfWhichTheClientNeverHeardCostsNothingOnceHeGoesElsewhere) {
  rows.Add<WorldMaster>({.World = 102, .GroupId = 1, .WorldType = "Gloomrift", .NeedTicketCount = 3});
  rows.Add<StageMaster>(
      {.Id = 9, .StageId = 1, .WorldId = 102, .RoomId = 501, .Sequence = 1, .RoomType = "Battle"});
  Call(Api::Battle::Ready::Request{.WorldId = 101});
  // The run in 101 was never started, so its 5 tickets come back: 7 + 5 - 3 = 9. Repeating the
  // call gives 9 again, not 6.
  for (int times = 0; times < 2; ++times)
    EXPECT_EQ(Call(Api::Battle::Ready::Request{.WorldId = 102})->UseTicket->Amount, 9);
  Start();
  // This time the run in 102 had been started, so nothing is returned: 9 - 5 = 4.
  EXPECT_EQ(Call(Api::Battle::Ready::Request{.WorldId = 101})->UseTicket->Amount, 4);
}

TEST_F(BattleTest, ARepeatedRerollCountsOnce) {
  SetConfig("RelicShopRefreshNormalCount", "", 2);
  Call(Api::Battle::Ready::Request{.WorldId = 101});
  Start();
  Api::Battle::RerollSkill::Request reroll{
      .BoardKey = Call(Api::Battle::End::Request())->SelectableSkills.at(0).UniqueKey};
  auto first = Call(reroll);
  EXPECT_EQ(ToJson(*Call(reroll)), ToJson(*first));
  EXPECT_EQ(first->RemainCount, 1);
  // The old key repeats the first answer. To spend the second reroll, the request has to carry the
  // key of the board that the first one brought.
  reroll.BoardKey = first->SelectableSkill->UniqueKey;
  EXPECT_EQ(Call(reroll)->RemainCount, 0);
}

TEST_F(BattleTest, ALostRunCanGoOnOrEnds) {
  SetConfig("ContinueMoonstone", "", 10);
  Call(Api::Battle::Ready::Request{.WorldId = 101});
  Start();
  Api::Battle::Continue::Request pay{.ActionType = SpecificActionType::Moonstone};
  EXPECT_EQ(RefusalOf(pay), ErrorCode::ERROR_NOT_ENOUGHT_MOON_STONE);
  account().Goods.MoonStone = 25;
  // Both calls are made in the same room and count as one: 25 - 10 = 15. The refusal above did not
  // use up the world's single continue.
  for (int times = 0; times < 2; ++times) EXPECT_EQ(Call(pay)->MoonStone, 15);
  EXPECT_EQ(account().Goods.MoonStone, 15);
  Call(Api::Battle::End::Request());
  Leave();
  Start();
  // There are moonstones enough for another, but in a new room this is a second continue and the
  // world allows one.
  EXPECT_EQ(RefusalOf(pay), ErrorCode::ERROR_NOT_ENOUGHT_REVAVAL_COUNT);
  Call(Api::Battle::DefeatToBattle::Request());
  EXPECT_EQ(RefusalOf(Api::Battle::ClearRoom::Request()), ErrorCode::ERROR_NOT_FOUND_Battle_WORLD);
  EXPECT_THAT(account().ClearedWorlds, ElementsAre());
}

TEST_F(BattleTest, PracticePaysNothingButItsStarsCount) {
  Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
  // Room counts from 0, so 2 is the boss, and the run ends with the next Leave.
  account().Run->Room = 2;
  Start();
  Call(Api::Battle::End::Request());
  EXPECT_TRUE(Leave({true, false, false})->WorldClearRewards.empty());
  Call(Api::Battle::Ready::Request{.WorldId = 101, .IsPractice = true});
  Call(Api::Battle::DefeatToBattle::Request{.GainStars = {false, true, false}});
  // Stars add up over runs, and a defeat brings its own: the first from the clear and the second
  // from the lost run give two.
  EXPECT_THAT(account().Stars.at(0).Data.at(0).GainStars, ElementsAre(true, true, false));
  EXPECT_THAT(account().ClearedWorlds, ElementsAre());
}

TEST_F(BattleTest, AFloorOfTheTowerPaysOnceASeason) {
  rows.Add<WorldMaster>(
      {.World = 201, .WorldType = "Durirude", .FirstClearReward = 90, .DisplayItemIds = 90});
  for (int room : {501, 502}) {
    rows.Add<DurirudeRoomMaster>({.Id = room, .RoomId = room, .RoomType = "Battle"});
    rows.Add<StageMaster>({.Id = room,
                           .StageId = 1,
                           .WorldId = 201,
                           .WorldType = "Durirude",
                           .RoomId = room,
                           .Sequence = room,
                           .RoomType = "Battle"});
  }
  auto climb = [&](bool isWon) {
    Call(Api::Battle::Ready::Request{.WorldId = 201});
    Start();
    Call(Api::Battle::End::Request());
    Leave();
    Start();
    // The comma gives this return the type of the last one, which a lambda without a declared
    // return type needs.
    if (!isWon) return Call(Api::Battle::DefeatToBattle::Request()), RoomClearType();
    Call(Api::Battle::End::Request());
    return Leave()->ClearType;
  };
  for (int season = 1; season <= 2; ++season) {
    EXPECT_EQ(climb(true), RoomClearType::WorldFirstClear);
    EXPECT_EQ(climb(true), RoomClearType::WorldClear);
    climb(false);
    // One payment a season: 500 after the first and 1000 after the second, in spite of the
    // repeated win and the lost climb.
    EXPECT_EQ(account().Goods.Coin, 500 * season);
    server->PassTime(TimeSpan::FromDays(7));
  }
  // What the last season has paid is told in the next one only.
  auto told = [] { return Call(Api::Durirude::Info::Request())->MyPrevRankingData.size(); };
  EXPECT_EQ(told(), 2u);
  server->PassTime(TimeSpan::FromDays(7));
  EXPECT_EQ(told(), 0u);
}

TEST_F(BattleTest, ARunThatBeginsWithSoulGainsAllOfItsRooms) {
  const_cast<WorldMaster&>(*WorldMaster::Get(101)).StartSoul = 3;
  Call(Api::Battle::Ready::Request{.WorldId = 101});
  Start();
  Call(Api::Battle::End::Request{.BattleInfo = {.GainPoint = 3}});
  // The room's 10 souls come on top of the 3 the run began with. The reported 3 do not cut into
  // them.
  EXPECT_EQ(account().Run->Soul, 13);
}

TEST_F(BattleTest, OnlyAClearedWorldCanBeSwept) {
  rows.Add<SweepMaster>({.WorldID = 101, .SWEEP_COOL_TIME = 60});
  Api::World::WorldSweep::Request sweep{
      .WorldID = 101, .RequireMembers = {account().Heroes[0].RevenantIdx, account().Heroes[1].RevenantIdx}};
  EXPECT_EQ(RefusalOf(sweep), ErrorCode::ERROR_NOT_YET_CLEARED_STAGE);
  account().ClearedWorlds.push_back(101);
  auto response = Call(sweep);
  EXPECT_EQ(response->AdmissionTieckets.at(0).Amount, 7);
  // The cool time of 60 minutes is told as 3600 seconds in ticks. While it lasts the same heroes
  // cannot be sent again, although the 7 tickets left would pay for it.
  EXPECT_EQ(response->RequireRevenants.at(0).SweepReturnRemainTime, 3600 * TicksPerSecond);
  EXPECT_EQ(RefusalOf(sweep), ErrorCode::ERROR_TEAM_MEMBER);
}

}  // namespace
}  // namespace Sandbox

/*
 * Plays runs through the client's use cases, from the entry through each room to the rewards, and
 * checks what they leave in the client's models. The fixture builds world 101 with two rooms and
 * enters the game, and Report describes a fight in the current room. Some tests talk to the game
 * server and compare both accounts. Others put a GameServerStub in its place, to fix the reply or
 * to read the request that was sent. A test sets room before it calls Report, because the report
 * carries that room along.
 */
#include "account_test.h"
#include "api/battle/battle_use_cases.h"
#include "api/durirude/durirude_use_cases.h"
#include "api/world/world_use_cases.h"
#include "data/rewards/reward_extension.h"
#include "data/run/data_stage_room_battle.h"
#include "master/mode_masters.h"
#include "master/room_masters.h"
#include "master/run_masters.h"
#include "master/skill_masters.h"
#include "support/game_server_stub.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/heroes/user_team_model.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Api {
namespace {

using testing::ElementsAre;

// A world of a battle and a boss; its clear opens the tower.
class RunTest : public AccountTest {
 protected:
  RunTest() {
    rows.Add<WorldMaster>({.World = 101,
                           .GroupId = 1,
                           .WorldType = "Gloomrift",
                           .ContinueCount = 1,
                           .Name = "Rift",
                           .NeedTicketCount = 5,
                           .FirstClearReward = 12,
                           .DisplayItemIds = 10});
    // Both rows belong to group 12, the world's first clear reward, so one clear pays two rewards.
    // Equal param2 and param3 fix the amount at 30.
    for (int goods : {1, 4})  // coins and moonstones
      rows.Add<RewardMaster>({.Id = 12 + goods,
                              .GroupKey = 12,
                              .AssetId = goods,
                              .RewardType = "Goods",
                              .param2 = 30,
                              .param3 = 30});
    int id = 0;
    for (auto* type : {"Battle", "Boss"}) {
      ++id;
      rows.Add<StageMaster>({.Id = id,
                             .StageId = 1,
                             .WorldId = 101,
                             .WorldType = "Gloomrift",
                             .RoomId = 500 + id,
                             .Sequence = id,
                             .RoomType = type});
      rows.Add<GloomriftRoomMaster>({.Id = id,
                                     .RoomId = 500 + id,
                                     .RoomType = type,
                                     .SoulMin = 10,
                                     .SoulMax = 11,
                                     .Timeout = 60,
                                     .ClearCondition = "Default"});
    }
    rows.Add<HeroSkillMaster>({.id = 3, .HeroSkillId = "Thorns", .MaxLevel = 2});
    // This makes the clear of world 101 the one that opens the tower.
    SetConfig("DurirudeOpenWorldKey", "", 101);
    Enter();
  }

  // The time of 75.4 is longer than the room's Timeout of 60, and Main is the one hero filled in.
  // TheReportOfARoom relies on both.
  Battle::BattleReport Report() {
    Battle::BattleReport report{.WorldId = 101, .Room = room, .BattleTime = 75.4f, .EnemyKillCount = 2};
    report.Main = {.RevenantIdx = account().Heroes[0].RevenantIdx, .RevenantId = 11, .HP = 5, .MaxHP = 9};
    return report;
  }

  Shared<DataStageRoomBase> room;
};

TEST_F(RunTest, FromTheEntryToTheRewards) {
  auto layout = Await(Battle::Ready::UseCase::ConnectAsync(101, false));
  EXPECT_EQ(layout->size(), 2u);
  ExpectSameAccount();

  auto run = std::make_shared<Battle::RunState>();
  run->DataHero = Hero(0)->DataCharacter;
  run->DataWorld = std::make_shared<DataWorld>(101);
  // The rooms of the world are used from here on, so its loading has to finish before Start.
  Await(run->DataWorld->InitializeAsync());
  for (bool isLast : {false, true}) {
    Await(Battle::Start::UseCase::ConnectAsync(run));
    room = run->DataWorld->CurrentMap->CurrentRoom;
    EXPECT_EQ(room->IsEndRoom, isLast);
    EXPECT_EQ(run->ContinueCount, 1);
    EXPECT_TRUE(Await(Battle::End::UseCase::ConnectAsync(Report())));
    // The battle room is cleared inside the loop and the boss room is not. That leaves the run
    // open for Continue, and the last ClearRoom brings the rewards.
    if (!isLast) {
      auto result = Await(Battle::ClearRoom::UseCase::ConnectAsync(Report()));
      EXPECT_TRUE(result->Rewards->Rewards.empty());
    }
  }
  Await(Battle::Continue::UseCase::ConnectAsync(E_PayType::Gem, user));
  ExpectSameAccount();

  auto result = Await(Battle::ClearRoom::UseCase::ConnectAsync(Report()))->Rewards;
  EXPECT_EQ(account().Info.Level, result->Level);
  EXPECT_EQ(result->LevelUpCount, std::ssize(result->RankUpItems));
  EXPECT_GT(result->LevelUpCount, 0);
  EXPECT_GE(result->RewardCoin, 5);
  EXPECT_TRUE(result->FirstClearItem);
  // The first reward of the group is found in FirstClearItem, and the moonstones have to be among
  // the ordinary rewards. Rewards of other kinds give no goods, hence the check before HasType.
  EXPECT_TRUE(std::ranges::any_of(result->Rewards, [](auto& reward) {
    auto goods = RewardExtension::Get<RewardGoods>(reward);
    return goods && goods->HasType({GoodsType::Moonstone});
  })) << "its second reward";
  ExpectSameAccount();
  EXPECT_TRUE(UserWorldInfoUseCase().IsClear(101));
  EXPECT_EQ(GameDataManager::Instance().FirstClearWorldId, 101);
  EXPECT_EQ(UserGameSaveData::Instance().OpenExpeditionContents, E_WorldType::Durirude);
  EXPECT_TRUE(UserTeamUseCase().GetModel(WorldType::Durirude));
}

TEST_F(RunTest, ASweepSendsHeroesAway) {
  rows.Add<SweepMaster>({.WorldID = 101, .SWEEP_COOL_TIME = 60});
  // The server refuses to sweep a world that has not been cleared, so the clear is written
  // straight into its account.
  account().ClearedWorlds = {101};
  std::vector heroes{Hero(0), Hero(1)};
  auto result = Await(World::WorldSweep::UseCase::ConnectAsync(101, heroes, user, elixir));
  EXPECT_EQ(result->Level, account().Info.Level);
  // The cool time is in minutes: 60 * 60 = 3600 seconds. Comparing with 3000 leaves room for the
  // time the test itself takes.
  EXPECT_GT(heroes[0]->SweepReturnDateTime, ServerTime::NowDateTime().AddSeconds(3000));
  ExpectSameAccount();
}

TEST_F(RunTest, ABattleThatIsLeftBeforeTheReplyKeepsItsStars) {
  std::optional<BattleProgress> battle;
  // The hook refers to a local variable, so it is replaced at the end of the test, before that
  // variable goes away.
  CurrentBattleProgress = [&] { return battle; };
  auto missions = std::make_shared<DataWorldClearMission>(101, std::deque<bool>());
  // One use of a tag skill fulfils this mission, and TagCount 1 below supplies it.
  missions->Missions = {{R"({"MissionType": "TagSkillUseCount", "CompleteValue": 1})", "", false}};
  GameServerStub stub;
  Battle::ClearRoom::Response cleared;
  cleared.ClearType = RoomClearType::WorldClear;
  stub.Answer<Battle::ClearRoom::Request>(cleared);
  stub.Answer<Battle::DefeatToBattle::Request>({});
  for (bool isClear : {true, false}) {
    // The world's entry starts afresh in each round, so the star of the clear cannot pass for the
    // star of the defeat.
    UserWorldInfoUseCase().Set({.WorldId = 101});
    auto report = Report();
    report.ClearMission = missions;
    battle = BattleProgress{.TagCount = 1};
    // The argument is evaluated first, so the call has already started while the battle still
    // exists. The battle is gone before the reply is awaited, so a use case that looked at the
    // progress only after the reply would find none and lose the star.
    auto leaveAndAwait = [&](auto call) {
      battle.reset();
      Await(call);
    };
    if (isClear)
      leaveAndAwait(Battle::ClearRoom::UseCase::ConnectAsync(report));
    else
      leaveAndAwait(Battle::DefeatToBattle::UseCase::ConnectAsync(report));
    EXPECT_THAT(UserWorldInfoUseCase().GetModel(101)->GainStars, ElementsAre(true)) << isClear;
  }
  CurrentBattleProgress = [] { return std::nullopt; };
}

// What a report says, whatever the server makes of it.
TEST_F(RunTest, TheReportOfARoom) {
  GameServerStub stub;
  room = std::make_shared<DataStageRoomBattle>(StageMaster::Get(1));
  auto report = Report();
  report.DamageCount = 4;
  report.ResultSoul = 8;
  stub.Answer<Battle::End::Request>({});
  Await(Battle::End::UseCase::ConnectAsync(report));
  auto sent = stub.Last<Battle::End::Request>().BattleInfo;
  // The reported time is held one below the limit: 75.4 becomes 60 - 1 = 59. A defeat is not held
  // back and sends 75.
  EXPECT_EQ(sent.PlayTime, 59) << "the room's limit";
  EXPECT_EQ(sent.GainPoint, 8);
  EXPECT_EQ(sent.HitCount, 4);
  // Report fills in Main alone, yet two heroes are sent, the main one first.
  ASSERT_EQ(sent.BattleRevenants.size(), 2u);
  EXPECT_TRUE(sent.BattleRevenants[0].IsMain && !sent.BattleRevenants[1].IsMain);

  stub.Answer<Battle::ClearRoom::Request>({});
  Await(Battle::ClearRoom::UseCase::ConnectAsync(report));
  // The hits go out with End. ClearRoom sends 0 for them although the report still says 4, and
  // without missions it sends three unearned stars.
  EXPECT_EQ(stub.Last<Battle::ClearRoom::Request>().BattleInfo.HitCount, 0);
  EXPECT_THAT(stub.Last<Battle::ClearRoom::Request>().GainStars, ElementsAre(false, false, false));

  stub.Answer<Battle::DefeatToBattle::Request>({});
  Await(Battle::DefeatToBattle::UseCase::ConnectAsync(report));
  sent = stub.Last<Battle::DefeatToBattle::Request>().BattleInfo;
  EXPECT_EQ(sent.PlayTime, 75);
  // A defeated hero is sent with no health, whatever the report holds (5 here), while MaxHP stays
  // as it was.
  EXPECT_EQ(sent.BattleRevenants[0].HP, 0);
  EXPECT_EQ(sent.BattleRevenants[0].MaxHP, 9);

  Battle::PickSkill::Response picked;
  // Skill 99 has no master row and is left out, so one of the two remains.
  picked.PossessedSkills = {{.SkillId = 3, .Level = 2}, {.SkillId = 99}};
  stub.Answer<Battle::PickSkill::Request>(picked);
  auto skills = Await(Battle::PickSkill::UseCase::ConnectAsync(1, {3}))->Skills;
  ASSERT_EQ(skills.size(), 1u);
  EXPECT_EQ(skills[0]->Level, 2);
}

TEST_F(RunTest, SeasonsOfTheTowerComeAgain) {
  for (int season : {1, 2, 3, 4})
    rows.Add<DurirudeMaster>({.Id = season, .World = 200 + season, .Season = season});
  GameServerStub stub;
  World::GetSeasons::Response response;
  // Four seasons are in the tables and the numbers run on past them, so they wrap: 6 becomes 6 - 4
  // = 2. The multiple 8 has to give 4, where a plain remainder would give 0.
  for (auto [number, inTables] : {std::pair(4, 4), {6, 2}, {8, 4}}) {
    response.SeasonData = {{.Type = SeasonType::Durirude, .Num = number}};
    stub.Answer<World::GetSeasons::Request>(response);
    EXPECT_EQ(Await(World::GetSeasons::UseCase::ConnectAsync())->Num, inTables) << number;
  }
  stub.Answer<World::GetSeasons::Request>(World::GetSeasons::Response());
  EXPECT_EQ(Await(World::GetSeasons::UseCase::ConnectAsync()), nullptr) << "none runs between two seasons";
  Durirude::Info::Response tower;
  tower.DurirudeClearData = {{.BestScore = 5, .WorldId = 204}};
  stub.Answer<Durirude::Info::Request>(tower);
  EXPECT_EQ(Await(Durirude::Info::UseCase::ConnectAsync())->GetAreaInfo(204)->BestPoint, 5);
}

}  // namespace
}  // namespace Api

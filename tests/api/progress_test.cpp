/*
 * Follows a player's progress through missions, season pass, adventure, tower, event games,
 * profile and login. The tests change the server's account directly where something should have
 * happened there already, call the use cases, and then look at the local models or let
 * ExpectSameAccount compare both sides. Where the sandbox can't give the wanted reply, a
 * GameServerStub made after Enter() does. Rows and configs are added before Enter(), and the
 * client's clock is set anew after time has passed on the server.
 */
#include "account_test.h"
#include "api/adventure/adventure_use_cases.h"
#include "api/durirude/durirude_use_cases.h"
#include "api/event/event_use_cases.h"
#include "api/mail/mail_use_cases.h"
#include "api/mini_game/mini_game_use_cases.h"
#include "api/mission/mission_use_cases.h"
#include "api/user/user_use_cases.h"
#include "api/world/world_use_cases.h"
#include "master/event_masters.h"
#include "master/mode_masters.h"
#include "master/shop_masters.h"
#include "master/story_masters.h"
#include "master/world_masters.h"
#include "support/game_server_stub.h"
#include "userdata/missions/mission_model.h"
#include "userdata/seasons/user_season_pass_model.h"

namespace Api {
namespace {

using testing::ElementsAre, testing::IsEmpty;

// Adds nothing to AccountTest, so each test brings its own rows and calls Enter() itself when they
// are complete.
class ProgressTest : public AccountTest {};

TEST_F(ProgressTest, MissionsAndStoriesPay) {
  rows.Add<MissionMaster>(
      {.id = 1, .RepeatType = "Daily", .MissionCompleteConditionId = 1, .RewardGroupKey = 10});
  rows.Add<GuideMissionMaster>({.id = 5, .MissionCompleteConditionId = 1, .RewardGroupKey = 10});
  // Mission 1 and guide mission 5 share this condition. One login completes it, so entering the
  // game is all that the test has to do for them.
  rows.Add<MissionCompleteConditionMaster>(
      {.Id = 1, .ConditionType = "Login", .ConditionTypeValue = R"({"CompleteValue": 1})"});
  rows.Add<MissionClearStackRewardMaster>(
      {.Id = 1, .Type = "Daily", .ClearStackCount = 1, .RewardGroupKey = 11});
  rows.Add<MainStoryMaster>({.Id = 7, .Reward = 10});
  Enter();
  Await(Mission::Info::UseCase::ConnectAsync());
  EXPECT_TRUE(MissionUseCase().GetModel(1)->IsGetReward());
  EXPECT_EQ(Await(Mission::Reward::UseCase::ConnectAsync({1}))->size(), 4u);
  // Asked again, so that the state checked next is the one listed after the claim.
  Await(Mission::Info::UseCase::ConnectAsync());
  EXPECT_EQ(MissionUseCase().GetModel(1)->State, MissionStateType::ReceivedReward);
  ExpectSameAccount();
  Await(Mission::StackReward::UseCase::ConnectAsync(E_MissionRepeatType::Daily, 1, user));
  EXPECT_EQ(MissionUseCase().Get(E_MissionRepeatType::Daily), 1);
  ExpectSameAccount();

  // Moves the guide missions on in the server's account without playing what comes before; the
  // next Info has to bring mission 5 as claimable.
  account().MissionSteps[static_cast<int>(E_MissionRepeatType::Guide)] = 2;
  Await(MissionType::Info::UseCase::ConnectAsync(Korvane::MissionType::Guide));
  EXPECT_TRUE(MissionUseCase().GetModel(5)->IsGetReward());

  Await(Mission::ClaimStoryReward::UseCase::ConnectAsync(7, user));
  ExpectSameAccount();
}

TEST_F(ProgressTest, AnAchievementIsClaimedAlsoWhereTheReplyWasLost) {
  for (int id : {7, 8}) {
    rows.Add<AchievementMaster>(
        {.id = id, .GroupNo = 1, .Order = id, .MissionCompleteConditionId = id, .RewardGroupKey = 10});
    // A doubled brace prints as one in fmt. Id 7 gets a CompleteValue of 1 and id 8 one of 2, so a
    // single login completes just the first of the group.
    rows.Add<MissionCompleteConditionMaster>(
        {.Id = id,
         .ConditionType = "Login",
         .ConditionTypeValue = fmt::format(R"({{"CompleteValue": {}}})", id - 6)});
  }
  Enter();
  Await(MissionType::Info::UseCase::ConnectAsync(Korvane::MissionType::Achievement));
  EXPECT_THAT(MissionUseCase().GetRewardMissionList(Korvane::MissionType::Achievement), ElementsAre(7));
  // Marks the achievement as claimed on the server alone, as if the claim had arrived and its
  // reply had not. The next Info must take 7 off the list, and 8 isn't due yet, so the list is
  // empty.
  std::ranges::find(account().Missions, 7, &MissionPacket::MissionId)->StateType =
      MissionStateType::ReceivedReward;
  Await(MissionType::Info::UseCase::ConnectAsync(Korvane::MissionType::Achievement));
  EXPECT_THAT(MissionUseCase().GetRewardMissionList(Korvane::MissionType::Achievement), IsEmpty());
}

TEST_F(ProgressTest, TheSeasonPass) {
  // The ids are built from level and track to stay apart: level 1 has 2 and 3, level 2 has 4 and
  // 5, level 3 has 6 and 7.
  for (int level : {1, 2, 3}) {
    for (auto track : {SeasonPassRewardType::Free, SeasonPassRewardType::Paid})
      rows.Add<SeasonPassMaster>({.Id = level * 2 + (track == SeasonPassRewardType::Paid),
                                  .Season = 4,
                                  .Level = level,
                                  .SeasonPassRewardType = EnumName(track),
                                  .RewardGroupKey = 10});
  }
  SetConfig("SeasonPassConfig",
            R"({"LevelupNeedExp":10,"LevelUnLockCost":{"GoodsType":"Moonstone","NeedValue":5}})");
  Enter();
  // Opened in the server's account directly, so the paid track can be claimed without a purchase.
  account().SeasonPass.OpenPaidPass = true;
  Await(Event::SeasonPassLevelPaidOpen::UseCase::ConnectAsync(4, user));
  UserSeasonPassUseCase passes;
  // The bought level leads to 2, and the claim of level 2 on the paid track depends on it.
  EXPECT_EQ(passes.GetInfo()->CurrentLevel, 2);
  Await(Event::SeasonPassReward::UseCase::ConnectAsync(4, 2, true));
  // Changed on the server alone; the client learns of it by the SeasonPass call that follows.
  account().SeasonPass.RepeatRewardCount = 1;
  Await(User::SeasonPass::UseCase::ConnectAsync());
  auto levels = passes.GetAll();
  // Stops the test here if a level is missing, before levels[2] would be read past the end.
  ASSERT_EQ(levels.size(), 3u);
  // Level 2 was claimed on the paid track and not on the free one. Level 3 shows as claimed too,
  // though no call claimed it: it is the last level, the one that carries the repeat count of 1.
  // The extra parentheses keep the macro from splitting the array at its commas.
  EXPECT_THAT((std::array{levels[0]->IsGainRewardPaid, levels[1]->IsGainRewardPaid, levels[1]->IsGainReward,
                          levels[2]->IsGainRewardPaid}),
              ElementsAre(false, true, false, true));
  EXPECT_EQ(levels[2]->RepeatRewardCount, 1);
  Await(Event::SeasonPassRepeatReward::UseCase::ConnectAsync(4));
  ExpectSameAccount();
}

// The sandbox always has the same missions and one pass.
TEST_F(ProgressTest, WhatAServerListsReplacesWhatIsOver) {
  Enter();
  GameServerStub stub;
  // The first reply lists missions 1 and 7, the second 2 and 7. Mission 1 has to be gone after the
  // second, while 7 is held once.
  for (int id : {1, 2}) {
    stub.Answer<Mission::Info::Request>(
        {.DailyMissions = {{.MissionId = id, .MissionType = Korvane::MissionType::Mission}},
         .WeeklyMissions = {{.MissionId = 7, .MissionType = Korvane::MissionType::Mission}}});
    Await(Mission::Info::UseCase::ConnectAsync());
  }
  // A set is sorted, so the check doesn't depend on the order in which the repository returns its
  // missions.
  std::set<int> held;
  for (auto& mission : RepositoryMain::Instance().Mission.GetAll()) held.insert(mission->MissionId);
  EXPECT_THAT(held, ElementsAre(2, 7));

  // Pass 4 has no time left and pass 5 has 60, so the second must become the current one although
  // the first is listed before it.
  stub.Answer<User::SeasonPass::Request>(
      {.Data = {{.SeasonPassId = 4}, {.SeasonPassId = 5, .RamainTime = 60}}});
  Await(User::SeasonPass::UseCase::ConnectAsync());
  EXPECT_EQ(UserSeasonPassUseCase().GetInfo()->SeasonPassNumber, 5);

  MailPacket letter{.AttachedItems = R"([{"RewardType":2,"Param1":1,"Param2":7}])"};
  auto expired = letter;
  // The copy ends at this very moment and no longer counts, while the letter without an ExpireTime
  // does. That leaves one reward.
  expired.ExpireTime = ServerTime::Now();
  stub.Answer<Mail::GetMail::Request>({.Mails = {letter, expired}});
  Await(Mail::GetMail::UseCase::ConnectAsync());
  EXPECT_EQ(GameDataManager::Instance().MailRewardCount, 1);
}

TEST_F(ProgressTest, WhatGathersAndWhatIsAttended) {
  rows.Add<WorldMaster>({.World = 101, .GroupId = 1, .WorldType = "Gloomrift"});
  rows.Add<AdventureMaster>(
      {.id = 1, .RewardStackTime = 10, .RewardCoin = 3, .RewardAccountExp = 1, .WorldID = 101});
  // One quick pickup for elixir costs 4, which takes the player from 12 to the 8 checked below.
  SetConfig(
      "AdventureConfig",
      R"({"QuicklyPickup":{"GainRewardMultiful":60,"LimitCountForStamina":2,"NeedStamina":4,"LimitCountForAd":1},
          "MinPickupTime":10,"MaxTime":600})");
  rows.Add<AttendanceRewardMaster>({.Id = 1, .AttendanceId = 6, .Index = 1, .RewardGroupKey = 10});
  Enter();
  // The adventure row belongs to world 101, so the server's account has to have cleared it before
  // anything can be gathered there.
  account().ClearedWorlds = {101};
  Await(
      Adventure::GetAdventureQuicklyReward::UseCase::ConnectAsync(SpecificActionType::Elixir, user, elixir));
  EXPECT_EQ(elixir->GetPointByTimeElapsed(), 8);
  EXPECT_EQ(user->Adventure->QuickStamina, 1);
  ExpectSameAccount();
  // Thirty minutes as a part of a day. The 30.0 matters: with whole numbers the division would
  // give 0. The client's clock is then set to the server's, so that both see the same time gone
  // by.
  server->PassTime(TimeSpan::FromDays(30.0 / 24 / 60));
  ServerTime::SetNow(server->Now().Ticks);
  EXPECT_EQ(Await(Adventure::GetAdventureReward::UseCase::ConnectAsync(user, elixir))->size(), 2u);
  ExpectSameAccount();

  AttendancePacket book{
      .Type = AttendanceType::ProductBeginner, .Id = 6, .RewardInfo = {{1, 10}}, .NowStep = 1};
  // The same book is put on both sides, as no call in this test fetches it. The claim then has to
  // mark the local one as received.
  account().Attendances = GameDataManager::Instance().AttendanceData = {book};
  Await(Event::GetAttendanceReward::UseCase::ConnectAsync(6, 1));
  EXPECT_TRUE(GameDataManager::Instance().AttendanceData.at(0).IsReceived);
  ExpectSameAccount();
}

// A reply may be lost, and the game may be closed before it has shown them.
TEST_F(ProgressTest, TheTowersRewardsAreToldUntilThePlayerHasSeenThem) {
  // A single row for 100 percent, so the player gets its reward whatever the rank.
  rows.Add<DurirudeRankingRewardMaster>({.Id = 1,
                                         .RankingType = "PointStack",
                                         .RankingRewardType = "Percent",
                                         .RankingValue = 100,
                                         .RankingReward = 10});
  Enter();
  // The score is entered before the week passes, so that it belongs to the season that is over
  // when the player visits.
  account().Tower = {{.BestScore = 5, .WorldId = 1}};
  server->PassTime(TimeSpan::FromDays(7));
  ServerTime::SetNow(server->Now().Ticks);
  // One visit to the tower: the seasons are read first, then the tower's info with the rewards for
  // the season before.
  auto rewardsAtVisit = [] {
    Await(World::GetSeasons::UseCase::ConnectAsync());
    return Await(Durirude::Info::UseCase::ConnectAsync())->PrevRankMyInfos.at(0).RewardData;
  };
  EXPECT_EQ(rewardsAtVisit().size(), 4u);
  // The coins change on the server between two visits. The rewards are told a second time, and
  // once they are processed the client must match again, these 50 included.
  account().Goods.Coin += 50;
  EXPECT_EQ(Common::UseCase::ProcessIncomingItems(rewardsAtVisit()).size(), 4u);
  ExpectSameAccount();
  // Until this call each visit repeats the rewards; afterwards the list is empty.
  Durirude::Info::UseCase::NoteRewardsSeen();
  EXPECT_THAT(rewardsAtVisit(), testing::IsEmpty());
}

TEST_F(ProgressTest, TheGamesOfTheEvents) {
  // EventTargetID 1 leads to the rows with Id 1 in the marble and collect tables, ProductTargetID
  // 3 to the shop menu that holds product 30.
  for (auto [id, type] : {std::pair(8, "Bingo"), {10, "Marble"}, {16, "EventCollect"}})
    rows.Add<EventMaster>({.Id = id, .EventType = type, .EventTargetID = 1, .ProductTargetID = 3});
  rows.Add<ShopProductInfoMaster>({.id = 30, .TapMenuID = 3, .Enable = true});
  rows.Add<MarbleMaster>({.Id = 1, .TileRewardGroupID = "1", .ItemID = 2});
  for (int i = 1; i <= 8; ++i)
    rows.Add<MarbleRewardMaster>({.Id = i,
                                  .RewardGroupID = 1,
                                  .Index = i,
                                  .TileType = i == 1 ? "Start" : "Reward",
                                  .RewardGroupKey = 10});
  rows.Add<EventCollectMaster>({.Id = 1, .CollectItemID = 2, .RewardGroupKey = 10, .ClearReward = 4});
  Enter();
  // The first roll reads the board by itself.
  for (int i = 0; i < 8; ++i) Await(MiniGame::RollDiceMarble::UseCase::ConnectAsync());
  // Compared as whole JSON texts, so every field written there has to agree after the eight rolls.
  EXPECT_EQ(ToJson(*GameDataManager::Instance().MarbleGameData), ToJson(*account().Marble));
  ExpectSameAccount();

  // With nothing collected yet the text is "-1" and not empty.
  EXPECT_EQ(Await(MiniGame::GetCollect::UseCase::ConnectAsync())->Data->SlotsCollected, "-1");
  Await(MiniGame::GetCollectReward::UseCase::ConnectAsync(0));
  Await(MiniGame::GetCollectReward::UseCase::ConnectAsync(1));
  ExpectSameAccount();
  Await(MiniGame::GetEventShop::UseCase::ConnectAsync(10, ShopMenuType::Marble));
  // Product 30 is the one row with TapMenuID 3, hence a count of 1.
  EXPECT_EQ(ShopUseCase().GetCount(ShopMenuType::Marble), 1);
}

TEST_F(ProgressTest, ThePlayersNameAndLook) {
  SetConfig("NickNameChangeConfig", R"({"Cost":50})");
  Enter();
  Await(User::SetNickName::UseCase::ConnectAsync("Mira"));
  EXPECT_TRUE(GameDataManager::Instance().IsRegister);
  ExpectSameAccount();
  // The first name registers the player. A later change is a separate call that needs the account,
  // and it blocks the next change for more than a day.
  Await(User::ChangeNickName::UserCase::ConnectAsync("Miro", user));
  EXPECT_GT(user->NickNameRemainDateTime, ServerTime::NowDateTime().AddDays(1));
  ExpectSameAccount();
  // Image 6 is given to the player on the server first, so that the profile can choose it.
  account().Info.ProfileImage.Images = {6};
  Await(User::EditProfile::UseCase::ConnectAsync(user, 6, 0));
  Await(User::LobbyHero::UseCase::ConnectAsync(1, user));
  auto stored = UserDataUseCase().GetModel();
  EXPECT_EQ(stored->ProfileRevenantIndex, 6);
  EXPECT_EQ(stored->ShowwindowHeroGroupKey, 1);
}

TEST_F(ProgressTest, WhatTheTablesHaveLostIsPassedOverAtTheLogin) {
  SetConfig("DefaultLobbyRevenant", "", 1);
  Enter();
  // Neither hero 9 nor equipment 99 is in the tables. The login must get past both: the lobby hero
  // becomes 1, and of the three pieces the unknown one is left out.
  account().Info.RepresentativeIdx = 9;
  account().Equipment.at(0).EquipmentId = 99;
  Await(LoginUseCase::LoginAsync());
  EXPECT_EQ(UserDataUseCase().GetModel()->ShowwindowHeroGroupKey, 1);
  EXPECT_EQ(UserEquipUseCase().GetAll().size(), 2u);
}

TEST_F(ProgressTest, TheClockIsTheServersAlsoWhereTheDeviceSleptOverTheLogin) {
  // The device's clock in seconds, moved by hand, so hours pass without waiting.
  double now = 0;
  Time::SetRealClock([&] { return now; });
  for (int hours : {1, 20}) {  // after each of them it wakes for a moment
    Restart();
    SignIn();
    // Holds the replies back, so the login is still under way while the hours go by.
    server->trouble.Delay = 50;
    auto login = LoginUseCase::LoginAsync();
    for (int hour = 0; hour < hours; ++hour) {
      now += 3600;  // at first the server hasn't heard of it yet
      // A short wait and one frame for each hour let the pending requests move on a little, like a
      // device that wakes briefly.
      WaitForHttp(0.01);
      Loop::Frame();
    }
    server->trouble.Delay = 0;
    Await(login);
    // One second of difference is allowed, against the 1 or 20 hours by which a clock taken from
    // an early reply would be off.
    EXPECT_NEAR((ServerTime::NowDateTime() - server->Now()).TotalSeconds(), 0, 1) << hours;
  }
  // The clock's function refers to the local variable now and must not be called once the test has
  // returned.
  Time::SetRealClock(nullptr);
}

}  // namespace
}  // namespace Api

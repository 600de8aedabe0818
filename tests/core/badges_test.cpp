/*
 * Fills master rows, the account repository and a local user with known data, recomputes the red
 * dots and checks which type and key pairs are lit. Dots that follow from data change through the
 * Update calls, so each change to the data is followed by the matching update before the next
 * look. Dots for something new are lit directly and stay until removed. The manager, the account,
 * the saved game data and the server clock are reached through shared instances or statics, while
 * the user belongs to the single test.
 */
#include "api/upward.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "master/shop_masters.h"
#include "master/story_masters.h"
#include "master/world_masters.h"
#include "service_test.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {
namespace {

class BadgesTest : public ServiceTest {
 protected:
  // Without a key this asks for "1", the key under which dots with no finer division are expected
  // here, such as Story, Mail or Adventure.
  bool Has(E_AlertType type, const char* key = "1") const { return badges.Has(type, key); }
  // Meets both kinds of world condition used below: a story's OpenType "WorldClear" and a battle
  // world's OpenWorldId.
  void ClearWorld(int id) { account.WorldInfo.Set(UserWorldInfoEntity{.WorldId = id, .IsClear = true}); }

  GameRedDotManager& badges = GameRedDotManager::Instance();
  RepositoryMain& account = RepositoryMain::Instance();
  UserDataModel user{{.Level = 10}};
};

TEST_F(BadgesTest, WhatIsNewStaysMarkedUntilItWasSeen) {
  Api::LightBadge(E_AlertType::CharacterNew, 12);
  // Lighting the same key twice leaves one mark, not a count of two: the single Remove below puts
  // it out.
  Api::LightBadge(E_AlertType::CharacterNew, 12);
  EXPECT_TRUE(Has(E_AlertType::CharacterNew, "12"));
  // The list form is true as soon as one of its types is lit, whatever the key. Mail is dark here,
  // so CharacterNew alone carries it.
  EXPECT_TRUE(badges.Has({E_AlertType::Mail, E_AlertType::CharacterNew}));
  badges.Remove(E_AlertType::CharacterNew, "12");
  EXPECT_FALSE(badges.Has({E_AlertType::Mail, E_AlertType::CharacterNew}));
}

TEST_F(BadgesTest, MissionsByTheirLists) {
  rows.Add<MissionClearStackRewardMaster>({.Id = 1, .Type = "Daily", .ClearStackCount = 1});
  rows.Add<MissionClearStackRewardMaster>({.Id = 2, .Type = "Daily", .ClearStackCount = 2});
  rows.Add<MissionMaster>({.id = 1, .RepeatType = "Daily"});
  rows.Add<MissionMaster>({.id = 2, .RepeatType = "Weekly"});
  // A received daily mission counts towards the stacked rewards, while a weekly one that is
  // complete but not collected lights its own list. That is why the keys differ: Reward_Daily for
  // the first, Mission_Weekly for the second.
  account.Mission.Set(
      {.MissionId = 1, .MissionType = MissionType::Mission, .State = MissionStateType::ReceivedReward});
  account.Mission.Set(
      {.MissionId = 2, .MissionType = MissionType::Mission, .State = MissionStateType::Complete});
  badges.UpdateMission();
  EXPECT_TRUE(Has(E_AlertType::Mission, "Reward_Daily"));
  EXPECT_TRUE(Has(E_AlertType::Mission, "Mission_Weekly"));
  EXPECT_FALSE(Has(E_AlertType::Mission, "Mission_Daily"));
  // With 1 noted as taken, the remaining daily reward needs a stack of 2. Only one daily mission
  // has been received, so nothing waits.
  account.Mission.Set(E_MissionRepeatType::Daily, 1);
  badges.UpdateMission();
  EXPECT_FALSE(Has(E_AlertType::Mission, "Reward_Daily"));
  account.Mission.Set(E_MissionRepeatType::Daily, 2);
  badges.UpdateMission();
  EXPECT_FALSE(Has(E_AlertType::Mission, "Reward_Daily"));
}

TEST_F(BadgesTest, StoriesThatCanGoOn) {
  // The rows form a chain through OpenStoryId: 0 leads to story 1, 1 to story 2, 2 to story 3. The
  // row that follows the last completed story decides, and its own condition must hold as well.
  rows.Add<MainStoryMaster>({.Id = 1, .OpenStoryId = 0, .OpenType = "WorldClear", .OpenValue = 5});
  rows.Add<MainStoryMaster>({.Id = 2, .OpenStoryId = 1, .OpenType = "None"});
  rows.Add<MainStoryMaster>({.Id = 3, .OpenStoryId = 2, .OpenType = "AccountLevel", .OpenValue = 11});
  auto isLit = [&](int last, int level) {
    user.LastCompleteMainStoryId = last;
    // The level goes into the account, while user keeps its level of 10. Story 3 needs 11 and
    // still opens in the last check, so the condition reads the account's level.
    account.User.Set({.Level = level});
    badges.UpdateMainStory(user);
    return Has(E_AlertType::Story);
  };
  // Level 11 would satisfy story 3, but after story 0 only story 1 is next, and that one waits for
  // world 5.
  EXPECT_FALSE(isLit(0, 11)) << "the others come after the first";
  ClearWorld(5);
  EXPECT_TRUE(isLit(0, 10));
  EXPECT_TRUE(isLit(1, 10));
  EXPECT_FALSE(isLit(2, 10));
  EXPECT_TRUE(isLit(2, 11));

  rows.Add<RevenantStoryMaster>({.Id = 1, .CharKey = 7, .OpenStoryId = 70});
  // Both characters stand at story 70, but a row that continues from 70 exists for character 7
  // alone, so 8 has nothing to go on to.
  user.RevenantCollection = {{7, 70}, {8, 70}};
  badges.UpdateCharacterStory(user);
  EXPECT_TRUE(Has(E_AlertType::CharacterStory, "7"));
  EXPECT_FALSE(Has(E_AlertType::CharacterStory, "8"));
}

TEST_F(BadgesTest, ContentsThatWaitToday) {
  rows.Add<GlobalConfigMaster>({.Key = "DailyBattleResetCount", .ValueString = R"({"InitCount":2})"});
  // The two rows differ in type and in World, taken from the first letter, and share group, index
  // and the world that opens them. "Zedizev" gets no row, so its dot must stay dark even after
  // world 5 is cleared.
  for (auto* type : {"Storehouse", "Durirude"})
    rows.Add<WorldMaster>({.World = type[0], .GroupId = 4, .Index = 1, .WorldType = type, .OpenWorldId = 5});
  badges.UpdateBattleContents(user);
  EXPECT_FALSE(badges.Has({E_AlertType::BattleContents}));
  ClearWorld(5);
  badges.UpdateBattleContents(user);
  EXPECT_TRUE(Has(E_AlertType::BattleContents, "Storehouse"));
  EXPECT_TRUE(Has(E_AlertType::BattleContents, "Durirude"));
  EXPECT_FALSE(Has(E_AlertType::BattleContents, "Zedizev"));

  // The dot marks contents whose daily entries are untouched. InitCount is 2, so 1 left means one
  // was used and the dot goes out, while 2 lights it again. A group with no entry in this list
  // counts as untouched, as the checks above show.
  user.WorldChallengeCounts = {{.WorldGroupId = 4, .EnterableCount = 1}};
  account.Season.Set(UserSeasonEntity{.Type = SeasonType::Durirude, .Num = 3});
  // The saved season number equals the running one, so the Durirude season counts as seen and its
  // dot goes out too.
  UserGameSaveData::Instance().CurrentDurirudeSeasonNum = 3;
  UserGameSaveData::Instance().Save();
  badges.UpdateBattleContents(user);
  EXPECT_FALSE(badges.Has({E_AlertType::BattleContents}));
  user.WorldChallengeCounts[0].EnterableCount = 2;
  badges.UpdateBattleContents(user);
  EXPECT_TRUE(Has(E_AlertType::BattleContents, "Storehouse"));

  // After the last season the numbers begin anew.
  auto end = DateTime::Of(2024, 5, 6);
  // Season 1 is lower than the saved 3, so the number cannot tell whether it is new, and the saved
  // end time decides. An end 2 seconds away from the saved one is still the same season; one 7
  // days later is a new season.
  auto isMarked = [&](DateTime seasonEnd) {
    account.Season.Set(UserSeasonEntity{.Type = SeasonType::Durirude, .Num = 1, .SeasonEndTime = seasonEnd});
    badges.UpdateBattleContents(user);
    return Has(E_AlertType::BattleContents, "Durirude");
  };
  EXPECT_FALSE(isMarked(end)) << "an older version has noted the number alone";
  UserGameSaveData::Instance().CurrentDurirudeSeasonEnd = end;
  EXPECT_FALSE(isMarked(end + TimeSpan::FromSeconds(2)));
  EXPECT_TRUE(isMarked(end + TimeSpan::FromDays(7)));
}

TEST_F(BadgesTest, FreeProductsAndPackages) {
  ServerTime::SetNow(DateTime::Of(2024, 5, 6).Ticks);
  // The product is taken by value, so the limit of one purchase is set on a copy and each call
  // stores an object of its own.
  auto sell = [&](int shop, ShopMenuType menu, ShopProductPacket product) {
    product.MaxBuyCount = 1;
    account.Shop.Update(
        {.ShopId = shop, .TabMenuType = menu, .Product = std::make_shared<ShopProductPacket>(product)});
  };
  auto limit = PurchaseLimitType::Step;
  // Four reasons to stay dark: product 1 has a price, product 2 is free but waits for step 1, the
  // membership product is left out, and the sale of product 9 is already over at the current time.
  sell(1, ShopMenuType::Standard, {.ProductId = 1, .PurchaseLimitType = limit, .Price = 5});
  sell(2, ShopMenuType::Support, {.ProductId = 2, .PurchaseLimitType = limit, .PurchaseLimitValue = 1});
  sell(3, ShopMenuType::Support, {.ProductId = 3, .BannerType = "Membership"});  // what its days bring
  sell(4, ShopMenuType::Standard, {.ProductId = 9, .SaleEndTime = ServerTime::Now()});
  badges.UpdateShop(user);
  EXPECT_FALSE(badges.Has({E_AlertType::Shop}));
  // Buying product 1 completes the step that product 2 names in PurchaseLimitValue. That lights
  // both the tab key "Support" and the key "2"; "Standard" still holds only a paid product and an
  // expired one.
  account.Shop.Get(1)->Product->BoughtCount = 1;
  badges.UpdateShop(user);
  EXPECT_TRUE(Has(E_AlertType::Shop, "Support"));
  EXPECT_TRUE(Has(E_AlertType::Shop, "2"));
  EXPECT_FALSE(Has(E_AlertType::Shop, "Standard"));

  // Of two days.
  auto package = [](int day, bool isReceived) {
    // NowStep is the day the package has reached, and IsReceived tells whether that day's reward
    // was taken. A step of 3 lies past the two reward days, so such a package has nothing left to
    // give.
    return AttendancePacket{.Type = AttendanceType::CelebrationPackage,
                            .RewardInfo = {{.Day = 1}, {.Day = 2}},
                            .NowStep = day,
                            .IsReceived = isReceived};
  };
  std::vector<AttendancePacket> none, today = {package(2, false)}, tomorrow = {package(1, true)},
                                      collected = {package(3, false)},
                                      theSecond = {package(3, false), package(1, false)};
  // BoughtCount equals the maximum of 1, so the offer itself cannot light the dot, and the loop
  // below sees only the effect of rewards waiting in running packages.
  sell(24, ShopMenuType::CelebrationPackage,
       {.ProductId = 4, .BoughtCount = 1, .PurchaseLimitType = PurchaseLimitType::AttendanceProduct});
  // The first element must spell out std::pair: it fixes the list's type, and the braced elements
  // convert to it.
  for (auto& [books, isMarked] :
       {std::pair(none, false), {today, true}, {tomorrow, false}, {collected, false}, {theSecond, true}}) {
    GameDataManager::Instance().AttendanceData = books;
    badges.UpdateEvent100Day();
    EXPECT_EQ(Has(E_AlertType::Event100Day), isMarked);
  }

  // The next one is offered once one of two is over.
  sell(24, ShopMenuType::CelebrationPackage, {.ProductId = 5});
  // Two packages may run at a time. With both on day 1 the new offer stays dark; a package on day
  // 2 of 2 with its reward received is over and makes room for it.
  std::vector<AttendancePacket> bothGoOn = {package(1, true), package(1, true)},
                                oneIsOver = {package(2, true), package(1, true)};
  for (auto& [books, isMarked] : {std::pair(none, true), {bothGoOn, false}, {oneIsOver, true}}) {
    GameDataManager::Instance().AttendanceData = books;
    badges.UpdateEvent100Day();
    EXPECT_EQ(Has(E_AlertType::Event100Day), isMarked);
  }
}

TEST_F(BadgesTest, ThePassGoesOutWhenAllIsClaimed) {
  for (int level : {1, 2, 3})
    rows.Add<SeasonPassMaster>({.Id = level, .Season = 1, .Level = level, .SeasonPassRewardType = "Paid"});
  auto end = ServerTime::NowDateTime() + TimeSpan::FromDays(1);
  // Captures end by reference, so the later change of end to yesterday reaches the last check
  // through this same lambda.
  auto isLit = [&](int level, bool isPaid) {
    account.SeasonPass.Set(UserSeasonPassInfoEntity{
        .CurrentLevel = level, .SeasonPassNumber = 1, .IsOpenPaidPass = isPaid, .RemainTime = end});
    badges.UpdateSeasonPass();
    return Has(E_AlertType::SeasonPass);
  };
  EXPECT_TRUE(isLit(1, false));
  // Levels 1 and 2 are taken but not level 3, yet the free pass goes dark at level 3. The last row
  // is the repeated reward, which does not count as an ordinary free one.
  for (int level : {1, 2}) account.SeasonPass.Set(UserSeasonPassEntity{.Level = level, .IsGainReward = true});
  EXPECT_FALSE(isLit(3, false));
  // Opening the paid pass makes the paid rewards of levels 1 and 2 claimable, although their free
  // ones are gone.
  EXPECT_TRUE(isLit(3, true));
  for (int level : {1, 2})
    account.SeasonPass.Set(
        UserSeasonPassEntity{.Level = level, .IsGainReward = true, .IsGainRewardPaid = true});
  EXPECT_FALSE(isLit(3, true));
  // The last level waits only while RepeatRewardCount is above zero. Before this line there was no
  // record for level 3, and the paid pass was dark.
  account.SeasonPass.Set(UserSeasonPassEntity{.Level = 3, .RepeatRewardCount = 1});
  EXPECT_TRUE(isLit(3, true));
  EXPECT_FALSE(isLit(3, false)) << "only the paid pass pays it";
  end = ServerTime::NowDateTime() - TimeSpan::FromDays(1);
  EXPECT_FALSE(isLit(3, true)) << "the season is over";
}

TEST_F(BadgesTest, MailsItemsAndTheIdleReward) {
  rows.Add<ItemMaster>({.id = 1, .ItemType = "MemoryPiece", .MaxAmount = 50});
  rows.Add<ItemMaster>({.id = 2, .ItemType = "SpinTicket"});
  // One piece short of MaxAmount leaves the inventory dot dark; reaching 50 lights it. The ticket
  // works the other way: it is lit from the first one held and goes out at 0.
  account.Item.Set({.Count = 49, .ItemId = 1});
  account.Item.Set({.Count = 1, .ItemId = 2});
  badges.Update(user);
  EXPECT_FALSE(Has(E_AlertType::Inventory));
  EXPECT_TRUE(Has(E_AlertType::Item, "SpinTicket"));
  account.Item.Set({.Count = 50, .ItemId = 1});
  account.Item.Set({.Count = 0, .ItemId = 2});
  // This first gives the user an Adventure; the earlier Update ran before it was set. A QuickAd of
  // 1 is enough to light the idle reward.
  user.Adventure = std::make_shared<DataAdventure>(DataAdventure{.QuickAd = 1});
  badges.Update(user);
  EXPECT_TRUE(Has(E_AlertType::Inventory));
  EXPECT_FALSE(Has(E_AlertType::Item, "SpinTicket"));
  EXPECT_TRUE(Has(E_AlertType::Adventure));

  // Mail is compared with the last index seen: 5 is old, and 6 is the first that counts as new.
  UserGameSaveData::Instance().LastMailIdx = 5;
  UserGameSaveData::Instance().Save();
  badges.UpdateMail(5);
  EXPECT_FALSE(Has(E_AlertType::Mail));
  badges.UpdateMail(6);
  EXPECT_TRUE(Has(E_AlertType::Mail));
}

}  // namespace
}  // namespace Korvane

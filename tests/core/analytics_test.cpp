/*
 * Checks which events reach the outside services, under which names and with which values. A test
 * fills the master rows, the repository or DescribeBattle, calls a logger, and reads what
 * OutsideServices has noted. Reading through Names or Told empties that record, so a later reading
 * shows what came since. Attribution events are known by short tokens instead of words, and their
 * parameters are compared as JSON text.
 */
#include "core/analytics/analytics.h"

#include "core/analytics/battle_summary.h"
#include "data/characters/data_character_hero.h"
#include "master/config_masters.h"
#include "master/reward_masters.h"
#include "master/world_masters.h"
#include "service_test.h"
#include "userdata/account/user_data_model.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/shop/shop_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class AnalyticsTest : public ServiceTest {
 protected:
  AnalyticsTest() {
    Analytics::Firebase.Initialize();
    // The start gets a frame to finish, and what it sent is then forgotten, so that a test sees
    // its own events alone.
    Loop::Frame();
    OutsideServices::Forget();
  }
  ~AnalyticsTest() override {
    // The function that a test has put here may refer to this fixture or to its local values, so
    // it is replaced when the test is over.
    DescribeBattle = [] { return BattleSummary(); };
  }

  // Adds a world of its own for each battle and reports the result to both loggers, Firebase
  // first. The order of the expected names depends on that.
  void FinishBattle(const char* type, int group, int index, bool isClear) {
    rows.Add<WorldMaster>({.World = ++world, .GroupId = group, .Index = index, .WorldType = type});
    DescribeBattle = [this] { return BattleSummary{.WorldId = world}; };
    Analytics::FirebaseEventLogger.BattleResult(isClear);
    Analytics::AdjustEventLogger.BattleResult(isClear);
  }
  // Without what belongs to them.
  static std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (auto& event : OutsideServices::Sent()) names.push_back(event.name);
    OutsideServices::Forget();
    return names;
  }
  int world = 0;
};

// As the attribution service hears an event.
std::string Attributed(std::string_view token, std::string_view parameters) {
  // The same parameters go out twice, for callback and for partner.
  return fmt::format(R"({0} {{"callback":{1},"partner":{1}}})", token, parameters);
}

TEST_F(AnalyticsTest, EachWorldHasItsEvents) {
  struct Case {
    const char* type;
    int group, index;
    bool isClear;
    std::vector<std::string> events;
  };
  // Each Gloomrift run sends k3m7pw, won or lost, and clearing 3-4 or 5-9 adds a token of its own.
  // For the Storehouse the group decides between character and gold, and the index is the level.
  // Zedizev has no Firebase event here, and the Tutorial sends nothing at all.
  for (auto& test :
       std::vector<Case>{{"Gloomrift", 3, 4, true, {"gloomrift_3_4_clear", "k3m7pw", "t5xr2e"}},
                         {"Gloomrift", 5, 9, true, {"gloomrift_5_9_clear", "k3m7pw", "r4me8t"}},
                         {"Gloomrift", 5, 9, false, {"gloomrift_5_9_fail", "k3m7pw"}},
                         {"Gloomrift", 2, 1, true, {"gloomrift_2_1_clear", "k3m7pw"}},
                         {"Storehouse", 1002, 3, false, {"dungeon_character_lv3_fail", "x5ck9e"}},
                         {"Storehouse", 1001, 3, true, {"dungeon_gold_lv3_clear", "s7vm2z"}},
                         {"Durirude", 9, 7, true, {"panthon_7f_clear", "d3rt8y"}},
                         {"Zedizev", 1, 2, true, {"u6ne2x"}},
                         {"Tutorial", 1, 1, true, {}}}) {
    FinishBattle(test.type, test.group, test.index, test.isClear);
    EXPECT_EQ(Names(), test.events) << test.type << test.group;
  }
  // The loop compared names alone, so one battle is fought again for its parameters. Numbers are
  // sent as text, here the floor as "7".
  FinishBattle("Durirude", 9, 7, true);
  EXPECT_THAT(Told("attribution"), ElementsAre(Attributed("d3rt8y", R"({"floor":"7","clear":"clear"})")));
}

TEST_F(AnalyticsTest, TheEndOfARunIsToldWithItsHeroes) {
  rows.Add<WorldMaster>({.World = 30, .GroupId = 3, .Index = 4, .WorldType = "Gloomrift"});
  rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
  rows.Add<RevenantMaster>({.id = 1, .GroupKey = 1, .Rarity = "SSR", .MaxLevel = 2, .TagSkill = "Dash"});
  // What is told as soul_reroll is the number of refreshes left. One was used, so it is 3 - 1 = 2
  // without the paid pass and 5 - 1 = 4 with it.
  rows.Add<GlobalConfigMaster>({.Key = "RelicShopRefreshNormalCount", .ValueInt = 3});
  rows.Add<GlobalConfigMaster>({.Key = "RelicShopRefreshSeasonPassCount", .ValueInt = 5});
  RepositoryMain::Instance().User.Set({.Level = 8, .Exp = 21});
  BattleSummary summary{
      .WorldId = 30,
      .Main = std::make_shared<DataCharacterHero>(RevenantMaster::Get(1), EquipList(), nullptr, 1, false),
      .PickItems = {{.ItemId = 5, .ItemValue = 2}},
      .SkillNames = {"Thorns"},
      .PlayTimeSec = 61,
      .RelicShopRefreshCount = 1};
  summary.Main->SetRemainHpForNextStage(40);
  // Captured by reference, so the defeat hint set further down is seen by the second report.
  DescribeBattle = [&] { return summary; };

  // The run counts as a first clear because this matches the WorldId of the summary.
  GameDataManager::Instance().FirstClearWorldId = 30;
  Analytics::ThinkingDataEventLogger.BattleResult(true);
  auto won = OutsideServices::Sent().back();
  EXPECT_EQ(won.name, "battle_win");
  EXPECT_TRUE(won.values["is_first"].AsBool());
  EXPECT_EQ(won.values["soul_reroll"].AsInt(), 2);
  EXPECT_EQ(won.values["rank"].AsInt(), 8);
  // The item's id goes out as text but its amount as a number.
  EXPECT_EQ(WriteJson(won.values["get_item_info"]), R"([{"item_id":"5","item_num":2}])");
  ASSERT_EQ(won.values["revenant_info"].AsList().size(), 1u);
  EXPECT_EQ(won.values["revenant_info"].AsList()[0]["revenant_health"].AsInt(), 40);

  summary.DefeatHint = "Dodge!";
  RepositoryMain::Instance().SeasonPass.Set(UserSeasonPassInfoEntity{.IsOpenPaidPass = true});
  Analytics::ThinkingDataEventLogger.BattleResult(false);
  auto lost = OutsideServices::Sent().back();
  EXPECT_EQ(lost.name, "battle_lose");
  EXPECT_EQ(lost.values["fail_reason"].AsString(), "Dodge!");
  EXPECT_EQ(lost.values["soul_reroll"].AsInt(), 4);
  EXPECT_FALSE(lost.values.Has("attack_num"));
}

TEST_F(AnalyticsTest, PurchasesTellWhatWasPaid) {
  rows.Add<ItemMaster>({.id = 7, .ItemType = "Coin", .NameKey = "COIN"});
  // Price and discount differ so that the test can tell which one is sent. The amount paid is the
  // 40 of the discount, while the parameters of a real purchase carry the product's id with the
  // full price of 50.
  ShopProductPacket product{
      .ProductId = 3, .PaymentType = GoodsType::Coin, .Price = 50, .DiscountPrice = 40, .Currency = "usd"};
  ShopModel model({.Product = std::make_shared<ShopProductPacket>(product)});
  Analytics::ThinkingDataEventLogger.ShopBuy(model);
  auto& bought = OutsideServices::Sent().back().values;
  EXPECT_EQ(bought["resource_num"].AsInt(), 40);
  // The payment type is looked up among the items, and Coin leads to the row with id 7.
  EXPECT_EQ(bought["resource_id"].AsString(), "7");
  Analytics::AdjustEventLogger.ShopBuyIAP(product, "order");
  EXPECT_THAT(
      Told("attribution"),
      ElementsAre(R"(g9py4w {"revenue":40,"currency":"USD","callback":{"3":"50"},"partner":{"3":"50"}})"));
}

TEST_F(AnalyticsTest, TellsWhoComesAndGoes) {
  Analytics::ThinkingDataEventLogger.Login("me");
  Analytics::ThinkingDataEventLogger.Logout("me");
  // The account is named before ta_login and dropped after ta_logout, so both events fall within
  // it.
  EXPECT_THAT(Names(), ElementsAre("login", "ta_login", "ta_logout", "logout"));
}

TEST_F(AnalyticsTest, AMilestoneIsToldOnceForEachInstallation) {
  // The same milestone twice is sent once. The ends of tutorials 3 and 4 count as two, because the
  // id is part of what is remembered.
  AppsFlyerEventLogger::EventOccured(GuestLoginAFEvt("me"));
  AppsFlyerEventLogger::EventOccured(GuestLoginAFEvt("me"));
  AppsFlyerEventLogger::EventOccured(TutorialEndAFEvt(3));
  AppsFlyerEventLogger::EventOccured(TutorialEndAFEvt(4));
  AppsFlyerEventLogger::EventOccured(MenuClickedAFEvt(E_Scene::ScGacha));
  EXPECT_THAT(Told("install-attribution"),
              ElementsAre(R"(login {"guest":"me"})", R"(c_tu {"id":"3"})", R"(c_tu {"id":"4"})",
                          R"(btn_click {"name":"gacha"})"));
  // Writing the preferences out and reading them in again shows that the milestone was stored and
  // not just held in memory.
  Preferences::Flush();
  Preferences::Reload();
  EXPECT_TRUE(AppsFlyerLoggerData::Load().SavedEvents.contains("tutorialend_4"));

  Analytics::InitializeAdjust();
  Analytics::InitializeAdjust();
  // The service starts both times, but the event that follows the first start is not sent again.
  EXPECT_THAT(Names(), ElementsAre("start", "b7wq2n", "start"));
}

TEST_F(AnalyticsTest, WhoWaitsForAServiceThatFailsIsTold) {
  // A service of its own is used, as the shared one was already started by the fixture.
  SDKFirebase service;
  // A text from Start is the reason of a failure, and an empty one means success. The task is
  // complete at once, so no frame is needed before asking.
  SDKFirebase::Start = [] { return Task<std::string>::FromResult("too old"); };
  auto waiting = service.WaitUntilInitialized();
  EXPECT_TRUE(waiting.Failed());
  waiting.MarkObserved();
  // Start is static, so success is put back for later tests. It also shows that a service whose
  // start failed can be tried again.
  SDKFirebase::Start = [] { return Task<std::string>::FromResult(""); };
  EXPECT_FALSE(service.WaitUntilInitialized().Failed());
  EXPECT_TRUE(service.IsInitialized());
}

TEST_F(AnalyticsTest, ALoginTellsWhoPlays) {
  RepositoryMain::Instance().User.Set({.Level = 8, .Nickname = "Luna", .Gold = 70});
  rows.Add<GlobalConfigMaster>({.Key = "WorldResetTime", .ValueString = "00:00:00"});
  Analytics::SetRegistrationEventTD(5);
  auto told = Told("event-analytics");
  ASSERT_EQ(told.size(), 4u);
  EXPECT_THAT(told[2],
              testing::StartsWith(R"(set_user {"current_rank":8,"current_main_id":"","current_gold":70)"));
  // A value that is not known is left out of the message.
  EXPECT_THAT(told[3], testing::Not(testing::HasSubstr("current_power")));

  // With this set, the login is followed by ta_register as a fifth event, and the attribution
  // service hears of the registration as well.
  GameDataManager::Instance().IsRegister = true;
  Analytics::SetRegistrationEventTD(1);
  Analytics::SetRegistrationEventAdjust();
  auto& sent = OutsideServices::Sent();
  EXPECT_EQ(sent[2].values["nick_name"].AsString(), "Luna");
  EXPECT_EQ(sent[4].name, "ta_register");
  EXPECT_THAT(Told("attribution"), ElementsAre(Attributed("n5ke8r", R"({"registration":"ok"})")));
}

TEST_F(AnalyticsTest, APushTokenIsKeptAndPassedOn) {
  PushNotificationManager push;
  // Has to come before the token is published, or nobody would be listening for it.
  push.Initialize();
  PushNotificationManager::TokenReceived.Publish("abc");
  // The token is loaded anew from the saved data, so it was stored as well as passed on.
  EXPECT_EQ(UserGameSaveData::Load().DeviceToken, "abc");
  EXPECT_THAT(Told("attribution"), ElementsAre(R"(set_push_token {"token":"abc"})"));
}

}  // namespace
}  // namespace Korvane

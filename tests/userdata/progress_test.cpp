/*
 * Checks what an account has reached and what it may claim or buy: worlds, missions, stories, the
 * season pass, the tower, the shop and events. As a rule a test adds table rows, puts state into
 * the shared repository and asks a use case or model for the result. The last tests turn to the
 * data kept on the device, which goes through a serializer and encryption into Preferences and
 * must be read back from there. The fixture resets the repository; other shared state is put back
 * by the tests that change it.
 */
#include "engine/io/preferences.h"
#include "engine_test.h"
#include "framework/data/config/server_time.h"
#include "framework/data/serializer/serializer.h"
#include "master/event_masters.h"
#include "master/mission_masters.h"
#include "master/story_masters.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/heroes/user_story_model.h"
#include "userdata/missions/mission_model.h"
#include "userdata/option/option_save_data.h"
#include "userdata/seasons/user_durirude_model.h"
#include "userdata/seasons/user_season_pass_model.h"
#include "userdata/shop/shop_model.h"
#include "userdata/state/game_data_manager.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

class ProgressTest : public EngineTest {
 protected:
  ~ProgressTest() override { RepositoryMain::Reset(); }

  RepositoryMain& account = RepositoryMain::Instance();
  MasterRows rows;

 private:
  TempFolder _folder;
};

TEST_F(ProgressTest, AWorldOpensAfterTheOneBeforeIt) {
  // The modes chain their worlds differently: Gloomrift by floor and difficulty, Storehouse by
  // index within a group, Durirude by whole groups.
  struct {
    int id, group, index;
    const char* mode;
    int floor, difficulty;
  } worlds[] = {{1, 1, 1, "Gloomrift", 1, 1},  {2, 1, 1, "Gloomrift", 1, 2},  {3, 2, 1, "Gloomrift", 2, 1},
                {4, 1, 1, "Storehouse", 0, 1}, {5, 1, 2, "Storehouse", 0, 1}, {6, 2, 1, "Storehouse", 0, 1},
                {7, 1, 1, "Durirude", 0, 1},   {8, 2, 1, "Durirude", 0, 1},   {9, 2, 2, "Durirude", 0, 1},
                {10, 3, 1, "Durirude", 0, 1}};
  for (auto& world : worlds)
    rows.Add<WorldMaster>({.World = world.id,
                           .GroupId = world.group,
                           .Index = world.index,
                           .WorldType = world.mode,
                           .Difficulty = world.difficulty,
                           .identifier = world.floor});
  UserWorldInfoUseCase progress;
  auto open = [&] {
    std::vector<int> open;
    for (auto& world : worlds) {
      if (progress.IsPreviousClear(world.id)) open.push_back(world.id);
    }
    return open;
  };
  // With nothing cleared, the start of each chain is open: both difficulties of floor 1, the first
  // world of either Storehouse group, and the first Durirude group.
  EXPECT_THAT(open(), ElementsAre(1, 2, 4, 6, 7));
  // World 2 opens world 3, so a floor cleared on either difficulty will do. World 4 opens 5, and 7
  // opens group 2. World 10 stays closed because 9 isn't cleared.
  account.WorldInfo.Set(std::vector<UserWorldInfoEntity>{{.WorldId = 2, .IsClear = true},
                                                         {.WorldId = 4, .IsClear = true},
                                                         {.WorldId = 7, .IsClear = true},
                                                         {.WorldId = 8, .IsClear = true}});
  EXPECT_THAT(open(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9)) << "of group 2 only one is cleared";
  EXPECT_FALSE(progress.IsPreviousClear(99));
  // The latest is the last open Gloomrift world, not 9. Three Gloomrift worlds may be entered by
  // now, but the count below is 1, for the one that is cleared.
  EXPECT_EQ(3, progress.LatestOpenWorld()->WorldId);
  EXPECT_EQ(3, progress.GetWorldCount(E_WorldType::Gloomrift));
  EXPECT_EQ(1, progress.GetOpendWorldCount(E_WorldType::Gloomrift));
  // World 4 comes right before 5 in its group, while 3 follows a Gloomrift floor.
  GameDataManager::Instance().FirstClearWorldId = 4;
  EXPECT_TRUE(progress.IsPreviousFirstClear(5));
  EXPECT_FALSE(progress.IsPreviousFirstClear(3));
  // This is a shared instance of its own, so the 4 would otherwise still be there for later tests.
  GameDataManager::Instance() = {};
}

TEST_F(ProgressTest, AWorldShowsWhatItGives) {
  // The two reward fields name groups of reward rows, and param2 is the count shown. Group 9 also
  // names hero 7, who has no row here and isn't shown. In the list of parts, 3 is an item id and
  // becomes a reward, the texts become icons, even the empty one, and 0 is dropped.
  rows.Add<WorldMaster>({.World = 1,
                         .WorldType = "Gloomrift",
                         .FirstClearReward = 8,
                         .DisplayItemIds = 9,
                         .DisplayTotalReward = "3;Icon_Box;;0"});
  rows.Add<ItemMaster>({.id = 3, .ItemType = "Material"});
  rows.Add<RewardMaster>({.Id = 1, .GroupKey = 8, .AssetId = 3, .RewardType = "Item", .param2 = 5});
  rows.Add<RewardMaster>({.Id = 2, .GroupKey = 9, .AssetId = 3, .RewardType = "Item", .param2 = 6});
  rows.Add<RewardMaster>({.Id = 3, .GroupKey = 9, .AssetId = 7, .RewardType = "Revenant"});
  auto world = UserWorldInfoUseCase().GetModel(1);
  EXPECT_EQ(5, world->DisplayFirstRewardItem->Count);
  ASSERT_EQ(1u, world->DisplayItems.size());
  EXPECT_EQ(6, world->DisplayItems[0]->Count);
  ASSERT_EQ(1u, world->DisplayTotalReward.size());
  EXPECT_THAT(world->DisplayTotalRewardIcon, ElementsAre("Icon_Box", ""));
  int changes = 0;
  // A world starts on Normal, so choosing Normal again tells nobody; only a real change does.
  world->onDifficultyChanged.Subscribe([&] { ++changes; });
  world->UpdateDifficulty(E_WorldDifficulty::Normal);
  EXPECT_EQ(0, changes);
  world->UpdateDifficulty(E_WorldDifficulty::Hard);
  EXPECT_EQ(1, changes);
}

TEST_F(ProgressTest, MissionsToBeClaimedComeFirst) {
  auto add = [&](int id, MissionType type, MissionStateType state) {
    account.Mission.Set({.MissionId = id, .MissionType = type, .State = state});
  };
  using State = MissionStateType;
  // Stored in the order 5, 7, 9, so the expected orders can't come from the way they were put in.
  // Both types begin with the completed mission, but then Mission has those in progress before the
  // rewarded ones and Guide has them after.
  for (auto type : {MissionType::Mission, MissionType::Guide}) {
    int base = type == MissionType::Guide ? 10 : 0;
    add(base + 5, type, State::ReceivedReward);
    add(base + 7, type, State::Progress);
    add(base + 9, type, State::Complete);
  }
  auto ids = [](const std::vector<Shared<MissionModel>>& models) {
    std::vector<int> ids;
    for (auto& model : models) ids.push_back(model->MissionId);
    return ids;
  };
  MissionUseCase missions;
  EXPECT_THAT(ids(missions.GetAllWithMissionType(MissionType::Mission)), ElementsAre(9, 7, 5));
  EXPECT_THAT(ids(missions.GetAllWithMissionType(MissionType::Guide)), ElementsAre(19, 15, 17));
  EXPECT_THAT(missions.GetRewardMissionList(MissionType::Guide), ElementsAre(19));
  EXPECT_THAT(missions.GetRewardedMissionList(MissionType::Guide, 2), ElementsAre());
  missions.Set(E_MissionRepeatType::Guide, 3);
  EXPECT_EQ(3, missions.Get(E_MissionRepeatType::Guide));
  EXPECT_EQ(0, missions.Get(E_MissionRepeatType::Achievement));
}

TEST_F(ProgressTest, AnOpenEpisodeWaitsUntilBothItsRewardsAreTaken) {
  UserStoryUseCase stories;
  stories.Set({.HeroId = 1, .StoryId = 5});
  auto story = stories.GetModel(5);
  // A reward waits only if the episode is open and at least one of the two isn't taken yet.
  // Changes to the model reach the repository with Update, after which a newly fetched model
  // agrees.
  EXPECT_FALSE(story->IsGetReward());
  story->UpdateIsOpenedWorld(true);
  story->UpdateIsRewarded(true, false);
  stories.Update(*story);
  EXPECT_TRUE(stories.GetModel(5)->IsGetReward());
  story->UpdateIsRewarded(true, true);
  EXPECT_FALSE(story->IsGetReward());
}

TEST_F(ProgressTest, TheSeasonPassHasTheRewardsOfItsSeason) {
  for (int season : {1, 2}) {
    for (int level : {1, 2})
      for (auto type : {"Free", "Paid"})
        rows.Add<SeasonPassMaster>({.Id = season * 100 + level * 10 + (*type == 'P'),
                                    .Season = season,
                                    .Level = level,
                                    .SeasonPassRewardType = type});
  }
  UserSeasonPassUseCase pass;
  // Before the server has told anything there is still an info object, with level 0.
  EXPECT_EQ(0, pass.GetInfo()->CurrentLevel);
  EXPECT_EQ(0, pass.GetMaxLevel());
  // Picks the rows of season 2 from the two seasons. Level 1 has been claimed; level 2 is reached
  // and not yet claimed.
  pass.Set(UserSeasonPassInfoEntity{.CurrentLevel = 2, .SeasonPassNumber = 2});
  pass.Set(UserSeasonPassEntity{.Level = 1, .IsGainReward = true});
  auto levels = pass.GetAll();
  ASSERT_EQ(2u, levels.size());
  EXPECT_EQ(210, levels[0]->MasterNormal->Id);
  EXPECT_EQ(211, levels[0]->MasterPaid->Id);
  EXPECT_FALSE(levels[0]->IsReward());
  EXPECT_TRUE(levels[1]->IsReward());
  EXPECT_EQ(nullptr, pass.GetCurrentModel());
}

TEST_F(ProgressTest, TheTowerRewardsWhomItRecommends) {
  // Both rows are for world 5, and only that of season 2 has bonuses, so the season must be
  // matched too.
  rows.Add<DurirudeMaster>({.Id = 1, .World = 5, .Season = 1});
  rows.Add<DurirudeMaster>({.Id = 2,
                            .World = 5,
                            .Season = 2,
                            .RecommandCharacter = "1001;1002",
                            .CharacterBonus = 155,
                            .RecommandWeapon = "Sword;Sword",
                            .WeaponBonus = 50});
  rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
  auto hero = [&](int group) {
    rows.Add<RevenantMaster>({.id = group, .GroupKey = group, .TagSkill = "Dash"});
    auto hero =
        std::make_shared<DataCharacterHero>(RevenantMaster::Get(group), EquipList(), nullptr, 1, false);
    hero->WeaponType = group == 1001 ? E_WeaponType::Sword : E_WeaponType::Gun;
    return hero;
  };
  auto main = hero(1001), friendOfTheTower = hero(1002), stranger = hero(1003);
  // World 3 is named twice but gets one area, and 5 already has its own, so there are two.
  UserDurirudeModel tower({.AreaInfos = {{.BestScore = 9, .WorldId = 5}},
                           .RankMyInfos = {{.RankingType = DurirudeRankingType::Record, .Rank = 25}},
                           .InSeasonWorldIds = {3, 3, 5}},
                          2);
  ASSERT_EQ(2u, tower.AreaInfos.size());
  EXPECT_TRUE(tower.GetAreaInfo(5)->IsClear);
  // Bonuses are in tenths of a percent and are cut down after adding: one hero gives 155, so 15,
  // and two give 310, so 31 and not 30.
  EXPECT_EQ(15, tower.GetCharacterBonusPointPercent(5, main.get(), stranger.get()));
  EXPECT_EQ(31, tower.GetCharacterBonusPointPercent(5, main.get(), friendOfTheTower.get()));
  // The row lists Sword twice, so the one sword counts twice: 50 + 50 is 100, which makes 10.
  // Without a second hero there is no bonus at all, and world 3 has no row.
  EXPECT_EQ(15 + 10, tower.GetBonusPointPercent(5, main.get(), stranger.get()));
  EXPECT_EQ(0, tower.GetBonusPointPercent(5, main.get(), nullptr));
  EXPECT_EQ(0, tower.GetBonusPointPercent(3, main.get(), stranger.get()));

  // The rank now is 25 and a smaller number is better. Coming from 40 is a rise, from 25 or 20 it
  // isn't, and 0 means that there was no rank before.
  struct {
    int64_t before;
    bool isUp;
  } ranks[] = {{40, true}, {25, false}, {20, false}, {0, true}};
  for (auto& [before, isUp] : ranks)
    EXPECT_EQ(isUp, tower.IsRankUp({.RankingType = E_RankingType::Record, .MyRank = before})) << before;
  // The tower has no rank of this type to compare with.
  EXPECT_FALSE(tower.IsRankUp({.RankingType = E_RankingType::PointStack, .MyRank = 40}));

  UserDurirudeUseCase stored;
  stored.Update(tower);
  EXPECT_EQ(9, stored.GetModel(2)->GetAreaInfo(5)->BestPoint);
  EXPECT_FALSE(stored.GetModel(2)->IsRankUp(tower.RankMyInfos));
  // Changes the ranks that are passed in, not the stored ones: from 26 to the stored 25 is a rise.
  tower.RankMyInfos[0].MyRank = 26;
  EXPECT_TRUE(stored.GetModel(2)->IsRankUp(tower.RankMyInfos));
}

TEST_F(ProgressTest, ProductsAreSoldOutByTheirLimits) {
  UserDataModel member({.Memberships = {std::make_shared<DataMembership>()}});
  member.Memberships[0]->ProductId = 7;
  // A maximum of 0 sets no limit, however many were bought, and 2 of 2 is sold out. With None the
  // numbers don't matter. Membership ignores them too and asks whether the user holds the
  // membership of this product, which can't be so without a user.
  struct {
    PurchaseLimitType limit;
    uint8_t bought, max;
    bool isBought, isBoughtByMember;
  } cases[] = {{PurchaseLimitType::OnlyCount, 3, 0, false, false},
               {PurchaseLimitType::OnlyCount, 2, 2, true, true},
               {PurchaseLimitType::None, 2, 2, false, false},
               {PurchaseLimitType::Membership, 0, 2, false, true}};
  for (auto& c : cases) {
    ShopModel product(
        {.Product = std::make_shared<ShopProductPacket>(ShopProductPacket{
             .ProductId = 7, .BoughtCount = c.bought, .MaxBuyCount = c.max, .PurchaseLimitType = c.limit})});
    EXPECT_EQ(c.isBought, product.IsBought(nullptr));
    EXPECT_EQ(c.isBoughtByMember, product.IsBought(&member));
  }
}

TEST_F(ProgressTest, ATabOfTheShopIsReplacedAlone) {
  auto product = [](int id, ShopMenuType menu) {
    return ShopEntity{.TabMenuType = menu,
                      .Product = std::make_shared<ShopProductPacket>(ShopProductPacket{.ProductId = id})};
  };
  ShopUseCase shop;
  shop.Update({product(1, ShopMenuType::Standard), product(2, ShopMenuType::Bingo),
               product(3, ShopMenuType::Standard)});
  // A list replaces the tabs that it names: added to the old products, these would make 4. An
  // entry without a product and one with id 0 count as two.
  shop.Update({ShopEntity{.TabMenuType = ShopMenuType::Standard}, product(0, ShopMenuType::Standard)});
  EXPECT_EQ(2, shop.GetCount(ShopMenuType::Standard));
  shop.Remove(ShopMenuType::Standard);
  EXPECT_EQ(nullptr, shop.GetModel(ShopMenuType::Standard));
  EXPECT_EQ(nullptr, shop.GetModel(1));
  EXPECT_EQ(2, shop.GetModel(ShopMenuType::Bingo)->Product->ProductId);
}

TEST_F(ProgressTest, WhatIsOnOfferComesBeforeLastSeasonsProducts) {
  using enum PurchaseLimitType;
  ShopUseCase shop;
  ServerTime::SetNow(DateTime::Of(2024, 5, 6).Ticks);
  constexpr int64_t noDate = 99999999999999;
  // Product 1 ends at this very moment and so has ended already, product 2 is sold out, and
  // product 3 is still on offer. Handed over one by one, they add to the tab instead of replacing
  // it.
  for (auto& product : {ShopProductPacket{.ProductId = 1, .SaleEndTime = ServerTime::Now()},
                        {.ProductId = 2,
                         .BoughtCount = 1,
                         .MaxBuyCount = 1,
                         .PurchaseLimitType = OnlyCount,
                         .SaleEndTime = DateTime::Of(2024, 5, 7).Ticks},
                        {.ProductId = 3, .SaleEndTime = noDate}})
    shop.Update(
        {.TabMenuType = ShopMenuType::SeasonPass, .Product = std::make_shared<ShopProductPacket>(product)});
  // Each round takes away the product just shown, so the next best comes up. The last two are
  // still shown, but they aren't an offer.
  for (int expected : {3, 2, 1}) {
    EXPECT_EQ(expected, shop.GetModel(ShopMenuType::SeasonPass)->Product->ProductId);
    EXPECT_EQ(expected == 3, shop.HasOffer(ShopMenuType::SeasonPass));
    shop.Remove(expected);
  }
}

TEST_F(ProgressTest, EventsWithSomethingToClaimHaveARedDot) {
  // The event's target is the mission group 20, to which mission 3 belongs.
  rows.Add<EventMissionMaster>({.id = 3, .MissionGroupID = 20});
  DataEvent gacha, bingo;
  gacha.EventType = EventType::EventRevenantGacha;
  gacha.EventTargetId = 20;
  bingo.EventType = EventType::Bingo;
  for (auto state : {MissionStateType::Progress, MissionStateType::Complete}) {
    account.Mission.Set({.MissionId = 3, .MissionType = MissionType::Event, .State = state});
    EXPECT_EQ(gacha.IsRedDot(), state == MissionStateType::Complete);
  }
  EXPECT_FALSE(bingo.IsRedDot());
  // The product has no price and hasn't been bought, so there is something to take in the bingo
  // tab.
  ShopProductPacket free{.ProductId = 1, .MaxBuyCount = 1};
  account.Shop.Set(
      {.TabMenuType = ShopMenuType::Bingo, .Product = std::make_shared<ShopProductPacket>(free)});
  EXPECT_TRUE(bingo.IsRedDot());

  // Story 1 opens at account level 4. Once it is completed, story 2 is next but waits for world
  // 10011, so the dot goes out and comes back when that world is cleared.
  rows.Add<EventStoryMaster>({.Id = 1, .OpenType = "AccountLevel", .OpenValue = 4});
  rows.Add<EventStoryMaster>({.Id = 2, .OpenStoryId = 1, .OpenType = "WorldClear", .OpenValue = 10011});
  DataEvent story;
  story.EventType = EventType::EventStory;
  account.User.Set({.Level = 3});
  EXPECT_FALSE(story.IsRedDot());
  account.User.Set({.Level = 4});
  EXPECT_TRUE(story.IsRedDot());
  account.User.Set({.Level = 4, .LastCompleteEventStoryId = 1});
  EXPECT_FALSE(story.IsRedDot());
  account.WorldInfo.Set(UserWorldInfoEntity{.WorldId = 10011, .IsClear = true});
  EXPECT_TRUE(story.IsRedDot());
}

// A small record with a default of 5, which shows what is left when a backup can't be read.
struct Record : HeldSaveData<Record> {
  static constexpr std::string_view SaveName = "Record";
  FIELDS((int, Number, 5))
};

TEST_F(ProgressTest, WhatTheDeviceRemembersSurvivesARestart) {
  // Key and serializer must be there before the first save or load. Reload makes Preferences read
  // its stored data again, which stands in for a restart.
  SaveDataManager::SetCrypto("MDEyMzQ1Njc4OWFiY2RlZg==", {});
  SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
  Preferences::Reload();
  auto& device = UserGameSaveData::Instance();
  device.PrevMaterialsType = 2;
  EXPECT_EQ(2, UserGameSaveData::Instance().PrevMaterialsType) << "before anything was saved";
  device.SetDifficulty(E_WorldType::Gloomrift, E_WorldDifficulty::Hard);
  // ChangeData carries this date over into SpinEvent, where the loaded record has it.
  device.Events[EventType::EventPass] = DateTime::Of(2024, 5, 6);
  device.ChangeData();
  EXPECT_EQ(DateTime::Of(2024, 5, 6), UserGameSaveData::Load().SpinEvent.Item1);
  // No save follows, so the setter has to write the record itself for the 4 to outlast the Reload.
  device.SetMaterialsData(MaterialType::Weapon, 4);
  Preferences::Reload();
  auto loaded = UserGameSaveData::Load();
  EXPECT_EQ(E_WorldDifficulty::Hard, loaded.GetDifficulty(E_WorldType::Gloomrift));
  EXPECT_EQ(E_WorldDifficulty::Normal, loaded.GetDifficulty(E_WorldType::Zedizev));
  EXPECT_EQ(4, loaded.GetMaterialsData(MaterialType::Weapon));

  device.DeviceToken = "push";
  device.BelongTo(1);  // the record of an older version doesn't tell whose it is
  EXPECT_EQ(4, device.GetMaterialsData(MaterialType::Weapon));
  auto& options = OptionSaveData::Instance();
  options.LoginTypeList = {{LinkingType::GOOGLE}};
  options.Save();
  // The first account took over the unowned record as it was; a second one must not. The
  // difficulties and materials go back to their defaults, and the push token stays because it
  // belongs to the device.
  device.BelongTo(2);
  EXPECT_TRUE(OptionSaveData::Load().LoginTypeList.empty())
      << "the sign-ins that another account is linked to";
  loaded = UserGameSaveData::Load();
  EXPECT_EQ(E_WorldDifficulty::Normal, loaded.GetDifficulty(E_WorldType::Gloomrift));
  EXPECT_EQ(std::pair(std::string("push"), 0), std::pair(loaded.DeviceToken, loaded.PrevMaterialsType));

  UserGameSaveData::Delete();
  EXPECT_EQ(0, UserGameSaveData::Instance().PrevMaterialsType);

  // The text can't be decoded, so the record keeps its default and the log tells why.
  Record::SaveFromBackUp("broken");
  EXPECT_EQ(5, Record::Instance().Number);
  EXPECT_TRUE(Logged("Record: not Base64 text"));
}

TEST_F(ProgressTest, OldOptionsTakeTheStepsThatTheyLack) {
  SaveDataManager::SetCrypto("MDEyMzQ1Njc4OWFiY2RlZg==", {});
  SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
  // Each step adds its version to the list, which thereby shows the steps that ran and their
  // order.
  auto step = [](int version) {
    return OptionSaveData::Resolver{version, [=](OptionSaveData options) {
                                      options.LocalPushList.push_back(version);
                                      return options;
                                    }};
  };
  // The options are at version 1, so step 1 is skipped, and 2 runs before 3 although they are
  // given the other way round. The result is saved under the current version, so that the steps
  // don't run again.
  OptionSaveData::VersionResolve({.CurrentVersion = 1}, {step(3), step(1), step(2)});
  EXPECT_THAT(OptionSaveData::Load().LocalPushList, ElementsAre(2, 3));
  EXPECT_EQ(OptionSaveData::Load().CurrentVersion, OptionSaveData::Version);
  // Clears what was saved here, so that no later test loads these options.
  Preferences::DeleteAll();
}

}  // namespace
}  // namespace Korvane

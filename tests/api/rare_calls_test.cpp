/*
 * Sends calls about heroes, bags, events, banners, rankings and account upkeep to the game server
 * and checks what comes back. A test adds the master rows and config it needs before Enter, and
 * uses the account, its heroes and its pieces after it. Some calls go through use cases or store
 * helpers that are handed the client's user, and ExpectSameAccount follows some of these. Others
 * go through Call, where the reply or the server's own account() is checked.
 */
#include "account_test.h"
#include "api/adventure/adventure_endpoints.h"
#include "api/battle/battle_endpoints.h"
#include "api/durirude/durirude_use_cases.h"
#include "api/equip/equip_endpoints.h"
#include "api/gacha/gacha_endpoints.h"
#include "api/hero/hero_use_cases.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "api/mission/mission_use_cases.h"
#include "api/shop/shop_endpoints.h"
#include "api/team/team_endpoints.h"
#include "api/world/world_endpoints.h"
#include "master/event_masters.h"
#include "master/shop_masters.h"
#include "master/story_masters.h"
#include "master/summon_masters.h"

// The calls that are off the main road, each there and back against the game server.
namespace Api {
namespace {

using RareCallsTest = AccountTest;

TEST_F(RareCallsTest, AHeroIsLiberated) {
  // Both rows share GroupKey 2, so the hero of grade 1 (id 21) has a grade 2 (id 22) to rise to
  // and nothing beyond it. The refusal of the Ascension call below depends on that.
  for (int grade : {1, 2}) {
    RevenantMaster stage{.id = 20 + grade, .GroupKey = 2, .Rarity = "SR", .Grade = grade, .TagSkill = "Dash"};
    stage.PieceId = 2;
    rows.Add(stage);
  }
  rows.Add<RevenantLiberationMaster>({.Id = 1, .GroupKey = 2, .Grade = 1, .Param2 = 30});
  Begin("Revenant", "21", "1");
  Enter();
  auto hero = Hero(3);
  auto response = Await(Api::Hero::RevenantLiberation::Request{.TargetIdx = hero->Uid}.ConnecAsync());
  // StoreUpgrade carries the reply over to the hero and user it is given, so the grade is read
  // after it.
  EXPECT_EQ(Api::Hero::StoreUpgrade(*response, *hero, *user).at(0)->Count, 70);
  EXPECT_EQ(hero->Grade(), 2);
  EXPECT_EQ(RefusalOf(Api::Hero::Ascension::Request{.TargetIdx = hero->Uid}),
            ErrorCode::ERROR_ALREADY_MAX_ASCENSION_LEVEL);
  EXPECT_EQ(Await(Api::Hero::RevenantCollection::UseCase::ConnectAsync(user))->size(), 2u);
  ExpectSameAccount();
}

TEST_F(RareCallsTest, TheBagIsEmptiedAndWidened) {
  SetConfig("InventoryConfig", R"([{"InventoryType": "Equipment", "DefaultSlotCount": 20, "IncreaseCount": 5,
                                    "GoodsType": "Moonstone", "IncreaseCost": 10, "MaxSlotCount": 30}])");
  Enter();
  EXPECT_EQ(Call(Equip::SellEquipment::Request{.TargetItemIdxes = {Piece(0)->Uid}})->Coin,
            account().Goods.Coin);
  EXPECT_EQ(account().Equipment.size(), 2u);
  // IncCount counts slots, not steps of IncreaseCount: 20 + 2 = 22, where two steps of 5 would
  // give 30.
  auto bag = Call(Equip::IncEquipmentInventorySlot::Request{.IncCount = 2});
  EXPECT_EQ(std::pair(int{bag->InventorySlotCount}, bag->UseGoodsValue), std::pair(22, int64_t{980}));
}

TEST_F(RareCallsTest, AnEventsStoryAndGamesArePlayed) {
  rows.Add<EventStoryMaster>({.Id = 4, .Reward = 11});
  rows.Add<BingoMaster>({.Id = 6, .TileRewardGroupID = "1", .LineRewardGroupID = "1"});
  rows.Add<SpinMaster>({.Id = 1, .FreeCount = 2, .CoolTime = 60});
  // With a single result row the draw is certain, so the slot can be compared with "Bell".
  rows.Add<SpinResultMaster>({.Id = 1, .FirstSlot = "Bell", .Rate = 1, .RewardGroupKey = 11});
  Enter();
  EXPECT_EQ(Await(Mission::ClaimEventStoryReward::UseCase::ConnectAsync(4, user))->size(), 1u);
  ExpectSameAccount();
  EXPECT_EQ(Call(MiniGame::ResetBingoGame::Request())->Data->BingoId, 6);
  EXPECT_EQ(Call(MiniGame::GetSpinGame::Request())->Data->FreeCount, 2);
  auto spin = Call(MiniGame::PlaySpinGame::Request{.IsFree = true});
  EXPECT_EQ(spin->SpinResult.at(0), "Bell");
  EXPECT_EQ(spin->SpinData->FreeCount, 1);
}

TEST_F(RareCallsTest, ABannersHeroIsChosen) {
  rows.Add<ShopGachaInfoMaster>({.id = 1, .PickUpGroup = 3});
  // PickUpGroup 3 ties this candidate to banner 1, and its RewardID is what the request names as
  // the target.
  GachaPickUpInfoMaster candidate{.PickUpGroup = 3};
  candidate.PickUpType = "Select";
  candidate.RewardID = 12;
  rows.Add(candidate);
  Enter();
  Call(Gacha::Select::Request{.GachaId = 1, .SelectedTargets = {12}});
  EXPECT_THAT(account().FeaturedHeroes[1], testing::ElementsAre(12));
}

TEST_F(RareCallsTest, EntriesAreChargedAndRanksAreRead) {
  SetConfig("DailyBattleResetCount", R"({"InitCount": 2, "ChargeCountByAd": 3})");
  Enter();
  account().Challenges = {{.WorldGroupId = 9, .EnterableCount = 1}};
  // The ad's 3 entries are added to the 1 that is left, giving 4, so InitCount 2 is no upper limit
  // here.
  EXPECT_EQ(Call(World::ChargeChallengeCount::Request{.WorldGroupId = 9})->CurrentCount, 4);

  account().Tower.emplace_back().BestScore = 500;
  EXPECT_EQ(Call(Durirude::RankList::Request{.OffSet = 1, .Limit = 10})->RankingData.size(), 2u)
      << "on both boards";
  account().Teams.push_back({.TeamType = WorldType::Durirude, .Members = {Hero(0)->Uid, 0}});
  auto heroes = Await(Durirude::RankUserInfo::UseCase::ConnectAsync(account().Info.AccountIdx));
  ASSERT_TRUE(heroes.Main);
  EXPECT_EQ(heroes.Main->HeroId, 11);
}

TEST_F(RareCallsTest, TheServerKnowsWhatNoScreenAsksFor) {
  Enter();
  // The braces expand the pack from left to right, so the requests go out in the order listed and
  // User::Delete comes last.
  auto granted = [](const auto&... requests) { return std::vector{RefusalOf(requests)...}; };
  EXPECT_THAT(granted(User::GenrateVendorId::Request(), User::Update::Request(), User::AlertClear::Request(),
                      Team::EditName::Request(), Shop::Banner::Request(), Gm::ClearAllWorlds::Request(),
                      Front::KeepAlive::Request(), User::Delete::Request()),
              testing::Each(ErrorCode::SUCCESS));
}

}  // namespace
}  // namespace Api

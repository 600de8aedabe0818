/*
 * Plays shop, mail, hero, equipment, summon, mission and mini-game calls against the test server
 * and checks what an account pays and gets. A test adds its master rows first, then signs in, then
 * puts items, heroes or coins straight into account() and sends requests. Call hands back the
 * response, while RefusalOf gives the error code, SUCCESS if the call went through. Results are
 * read from the response and from account(), so both what the client is told and what the server
 * keeps are compared. PassTime moves the server on to another day where limits, missions or
 * seasons depend on it.
 */
#include "api/equip/equip_endpoints.h"
#include "api/event/event_endpoints.h"
#include "api/gacha/gacha_endpoints.h"
#include "api/hero/hero_endpoints.h"
#include "api/item/item_endpoints.h"
#include "api/karma/karma_endpoints.h"
#include "api/mail/mail_endpoints.h"
#include "api/mini_game/mini_game_endpoints.h"
#include "api/mission/mission_endpoints.h"
#include "api/shop/shop_endpoints.h"
#include "api/user/user_endpoints.h"
#include "engine/core/text.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "master/shop_masters.h"
#include "master/summon_masters.h"
#include "support/game_server_test.h"
#include "support/summon_rows.h"

namespace Sandbox {
namespace {

using testing::ElementsAre;

// Gives the tests below a common stock of rows, so that item 2, reward groups 10 and 20 and heroes
// 11 and 12 mean the same in each. Changing one of them shifts the expected sums of many tests.
class EconomyTest : public GameServerTest {
 protected:
  EconomyTest() {
    rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
    rows.Add<ItemMaster>({.id = 2, .ItemType = "SpinTicket"});
    // Group 10 pays 5 coins and the next one, group 20, pays two of item 2. Sums such as 5 * (25 +
    // 12) are built on these amounts.
    rows.Add<RewardMaster>(
        {.Id = 1, .GroupKey = 10, .AssetId = 1, .RewardType = "Goods", .param2 = 5, .param3 = 5});
    rows.Add<RewardMaster>(
        {.Id = 2, .GroupKey = 20, .AssetId = 2, .RewardType = "Item", .param2 = 2, .param3 = 2});
    // Makes heroes 11 and 12, two grades of the same group, alike in rarity and element, so that
    // only the grade tells them apart as evolution material.
    for (int grade : {1, 2})
      rows.Add<RevenantMaster>({.id = 10 + grade,
                                .GroupKey = 1,
                                .Rarity = "SR",
                                .Grade = grade,
                                .ElementType = "Fire",
                                .MaxLevel = 10});
  }
  // Gives 0 for an item that has no entry as well as for one that is used up. It stops at the
  // first entry with the id and doesn't add up several.
  int ItemCount(int id) {
    for (auto& item : account().Items)
      if (item.ItemId == id) return item.Amount;
    return 0;
  }
  // Puts the hero into the account without a call to the server, so nothing is paid and no slot is
  // asked for. The id is counted up while the entry is built, before the return reads it again.
  // References into Heroes may dangle afterwards, as the list can move.
  int64_t AddHero(int id) {
    account().Heroes.push_back({.RevenantIdx = ++account().LastId, .RevenantId = id, .Level = 1});
    return account().LastId;
  }
  // Draws from the same counter as AddHero, so a hero and a piece made by these helpers don't
  // share an id.
  int64_t AddPiece(int id) {
    account().Equipment.push_back({.EquipmentIdx = ++account().LastId, .EquipmentId = id, .Level = 1});
    return account().LastId;
  }
};

TEST_F(EconomyTest, WhatIsBoughtIsPaidForAndLimited) {
  rows.Add<ShopTapMenuMaster>({.id = 3, .MenuType = "Standard", .TimeLimit = "Daily", .Enable = true});
  // The discount price is the one that is charged, 40 and not 50, and BuyCount is how many may be
  // bought in a day.
  rows.Add<ShopProductInfoMaster>({.id = 30,
                                   .TapMenuID = 3,
                                   .RewardGroupID = 20,
                                   .BuyCount = 3,
                                   .ConditionType = "Daily",
                                   .GoodsType = "Coin",
                                   .Price = 50,
                                   .DiscountPrice = 40,
                                   .Enable = true});
  // "Step.30" ties this product to product 30, which hasn't been bought yet when it is first asked
  // for below.
  rows.Add<ShopProductInfoMaster>({.id = 31,
                                   .TapMenuID = 3,
                                   .RewardGroupID = 20,
                                   .ConditionType = "Step.30",
                                   .GoodsType = "IAP",
                                   .Enable = true});
  rows.Add<ShopProductInfoMaster>({.id = 32,
                                   .TapMenuID = 3,
                                   .RewardGroupID = 20,
                                   .GoodsType = "IAP",
                                   .EndDate = "2001-01-01 00:00:00",
                                   .Enable = true});
  SignIn();
  account().Goods.Coin = 100;
  Api::Shop::Buy::Request buy{.ProductId = 30, .BuyCount = 3};
  // Three would be within the limit but cost 3 * 40 = 120 of 100 coins, so the refusal can only be
  // about the money.
  EXPECT_EQ(RefusalOf(buy), ErrorCode::ERROR_NOT_ENOUGHT_GOLD);
  EXPECT_EQ(RefusalOf(Api::Shop::BuyIAP::Request{.ProductId = 31}), ErrorCode::ERROR_NOT_PURCHASE_PRODUCT);
  buy.BuyCount = 2;
  // Two cost 80, which leaves 20 of the 100 coins, and each brings two of item 2.
  EXPECT_EQ(Call(buy)->GoodsBag->Coin, 20);
  EXPECT_EQ(ItemCount(2), 4);
  // With the purse full again only the limit can refuse: 2 already bought and 2 more are above 3.
  account().Goods.Coin = 100;
  EXPECT_EQ(RefusalOf(buy), ErrorCode::ERROR_NOT_ENOUGHT_BUY_COUNT);
  // Such a count is turned down as invalid before the limit is reported. Added to the 2 already
  // bought, it would overflow an int.
  EXPECT_EQ(RefusalOf(Api::Shop::Buy::Request{.ProductId = 30, .BuyCount = INT_MAX}),
            ErrorCode::ERROR_INVALID_COUNT);
  auto shop = Call(Api::Shop::Info::Request{.MenuType = ShopMenuType::All})->ShopInfo;
  // The refused calls have left no trace in the count that the client sees.
  EXPECT_EQ(shop.at(0).Products.at(0).BoughtCount, 2);

  // What the store sells comes by mail, once.
  for (int tries = 0; tries < 2; ++tries) Call(Api::Shop::BuyIAP::Request{.ProductId = 31, .Order = "a"});
  auto mail = Call(Api::Mail::GetMail::Request())->Mails.at(0);
  Api::Mail::RewardGet::Request open{.MailIdxes = {mail.MailIdx}};
  // The first opening pays and the second one names the letter as failed, so the items go from 4
  // to 6 and stay there.
  EXPECT_EQ(Call(open)->Rewards.size(), 1u);
  EXPECT_THAT(Call(open)->FailedIdxes, ElementsAre(mail.MailIdx));
  EXPECT_EQ(ItemCount(2), 6);
  // What the store has been paid for, also after the sale's end.
  EXPECT_EQ(RefusalOf(Api::Shop::BuyIAP::Request{.ProductId = 32}), ErrorCode::ERROR_NOT_YET_SALE_TIME);
  EXPECT_EQ(RefusalOf(Api::Shop::BuyIAP::Request{.ProductId = 32, .Order = "b"}), ErrorCode::SUCCESS);

  // The new day lifts the limit, so the same two can be bought again. They bring 4 items where
  // only 1 more fits, and the amount has to stop at INT_MAX instead of wrapping round to a
  // negative number.
  server->PassTime(TimeSpan::FromDays(1));
  account().Items.at(0).Amount = INT_MAX - 1;
  EXPECT_EQ(RefusalOf(buy), ErrorCode::SUCCESS);
  EXPECT_EQ(ItemCount(2), INT_MAX) << "nobody can have more";
}

TEST_F(EconomyTest, LettersThatAreOpenedTogetherAddUp) {
  SignIn();
  // One slot for two letters that each hold a hero: the first takes it and the second can't be
  // opened.
  account().Info.RevenantInventorySlotCount = 1;
  std::vector<Gift> gifts = {{.RewardType = RewardType::Item, .Param1 = 2, .Param2 = 5},
                             {.RewardType = RewardType::Revenant, .Param1 = 11}};
  account().Mails = {{.MailIdx = 1, .AttachedItems = ToJson(gifts)},
                     {.MailIdx = 2, .AttachedItems = ToJson(gifts)},
                     {.MailIdx = 3, .AttachedItems = ToJson(std::vector{gifts[0]})}};
  auto opened = Call(Api::Mail::RewardGet::Request{.MailIdxes = {1, 2, 3}});
  EXPECT_THAT(opened->FailedIdxes, ElementsAre(2)) << "there is room for one hero";
  // The items of letters 1 and 3 are reported as one entry, next to the hero.
  EXPECT_EQ(opened->Rewards.size(), 2u);
  // 5 from letter 1 and 5 from letter 3. Letter 2 fails as a whole, so its items aren't handed out
  // without its hero.
  EXPECT_EQ(ItemCount(2), 10);
}

TEST_F(EconomyTest, AMembershipPaysOnEachOfItsDays) {
  // The row marked Membership is the one that is bought, and its own group is paid at once. The
  // other row of the same PackageID holds what each day pays. The number in the condition is the
  // count of days, here 3.
  rows.Add<ShopProductInfoMaster>({.id = 30,
                                   .PackageID = 4,
                                   .BannerType = "Membership",
                                   .RewardGroupID = 20,
                                   .ConditionType = "Membership.3",
                                   .GoodsType = "Coin",
                                   .Enable = true});
  rows.Add<ShopProductInfoMaster>({.id = 31, .PackageID = 4, .RewardGroupID = 10});
  // The same with one day only. It is bought first, to show that it pays nothing more on the days
  // that follow.
  rows.Add<ShopProductInfoMaster>({.id = 32,
                                   .PackageID = 5,
                                   .BannerType = "Membership",
                                   .RewardGroupID = 10,
                                   .ConditionType = "Membership.1",
                                   .GoodsType = "Coin",
                                   .Enable = true});
  rows.Add<ShopProductInfoMaster>({.id = 33, .PackageID = 5, .RewardGroupID = 10});
  SignIn();
  Call(Api::Shop::Buy::Request{.ProductId = 32, .BuyCount = 1});
  // Takes the coins out while reading them, so that the loop below counts only what product 30
  // pays.
  EXPECT_EQ(std::exchange(account().Goods.Coin, 0), 5 + 5) << "at once, and for the first day";
  Call(Api::Shop::Buy::Request{.ProductId = 30, .BuyCount = 1});
  EXPECT_EQ(ItemCount(2), 2);
  // The lobby is entered on six days, but the coins go 5, 10, 15 and then stay at 15. The first
  // day was already paid with the purchase, so the visit on that day must not pay it again.
  for (int day = 0; day < 6; ++day) {
    Call(Api::User::Lobby::Request());
    EXPECT_EQ(account().Goods.Coin, 5 * std::min(day + 1, 3));
    server->PassTime(TimeSpan::FromDays(1));
  }
}

TEST_F(EconomyTest, APackageThatHasChangedSinceItsPurchaseGivesWhatItShows) {
  rows.Add<AttendanceRewardMaster>({.Id = 1, .AttendanceId = 4, .Index = 1, .RewardGroupKey = 10});
  SignIn();
  // The account still notes group 20 for step 1, while the master row now says group 10. The 5
  // coins show that the row decides, as group 20 would have brought items.
  account().Attendances = {{.Id = 4, .RewardInfo = {{1, 20}}, .NowStep = 1}};
  Api::Event::GetAttendanceReward::Request claim{.AttendanceID = 4, .Step = 1};
  EXPECT_EQ(Call(claim)->Rewards.size(), 1u);
  EXPECT_EQ(account().Goods.Coin, 5);
  EXPECT_EQ(RefusalOf(claim), ErrorCode::SYSTEM_UNACCEPTABLE_PACKET) << "a day pays once";
}

TEST_F(EconomyTest, HeroesEvolveOutOfMaterials) {
  rows.Add<RevenantEvolutionMaster>({.id = 1, .RevenantId = 11, .MaterialGroup = 5, .EvolutionId = 12});
  // The group asks for two materials: one has to be hero 11 itself, and for the other, with -1 as
  // its hero, any Fire hero of rarity SR and grade 1 will do.
  rows.Add<RevenantEvoultionMaterialMaster>({.id = 1, .MaterialGroup = 5, .RevenantId = 11});
  rows.Add<RevenantEvoultionMaterialMaster>(
      {.id = 2, .MaterialGroup = 5, .RevenantId = -1, .ElementType = "Fire", .Rarity = "SR", .Grade = 1});
  rows.Add<RevenantEvoultionRefundMaster>(
      {.Id = 1, .Level = 3, .RewardType = "Goods", .Param1 = "Coin", .Param2 = 30});
  SignIn();
  // The declarations run from left to right, so the heroes stand in the list in this order, and
  // Heroes[1] below is the one called first. The casts are needed because braces don't allow
  // narrowing from a signed id.
  auto base = static_cast<uint64_t>(AddHero(11)), first = static_cast<uint64_t>(AddHero(11)),
       second = static_cast<uint64_t>(AddHero(11)), other = static_cast<uint64_t>(AddHero(12));
  using Evolve = Api::Hero::RevenantEvolution::Request;
  // Hero 12 is of grade 2 and fits neither material row.
  EXPECT_EQ(RefusalOf(Evolve{.Data = {{base, {first, other}}}}),
            ErrorCode::ERROR_MISS_MATCH_MATERIAL_REVENANT_CONDITION);
  // The hero that evolves can't be its own material, though as a hero 11 it would meet the
  // conditions.
  EXPECT_EQ(RefusalOf(Evolve{.Data = {{base, {first, base}}}}), ErrorCode::ERROR_ADD_SAME_REVENANT);
  // Both refusals came before anything was used up.
  EXPECT_EQ(account().Heroes.size(), 4u);
  // Raises a material to the level of the refund row, so that its 30 coins come back when it is
  // consumed.
  account().Heroes[1].Level = 3;
  EXPECT_EQ(Call(Evolve{.Data = {{base, {first, second}}}})->EvoTargets.at(0).RevenantId, 12);
  // Of four heroes two were used up. The base, now hero 12, and the one left out of it remain.
  EXPECT_EQ(account().Heroes.size(), 2u);
  EXPECT_EQ(account().Goods.Coin, 30);
}

TEST_F(EconomyTest, EquipmentIsWornRolledAndMelted) {
  SetConfig("EquipSubSkillCount", R"([{"Rarity":"N","SkillCount":2}])");
  rows.Add<ItemMaster>({.id = 7, .ItemType = "EquipOptionTicket"});
  // A roll with one locked option costs 3 tickets. The ticket is found by its item type, so item 7
  // is charged although Param1 says 9.
  SetConfig("ChangeEquipmentOption", R"([{"LockedOption":1,"RewardType":5,"Param1":9,"Param2":3}])");
  for (int grade : {1, 2})
    rows.Add<EquipMaster>(
        {.id = 50 + grade, .GroupKey = 5, .Rarity = "N", .Grade = grade, .EquipSkillMain1 = 1});
  // Skill 1 is the main skill of the pieces. With 2 locked and 3 to be replaced, 4 is all that is
  // left to roll, which makes the outcome certain.
  for (int skill : {1, 2, 3, 4}) rows.Add<EquipSkillMaster>({.id = skill});
  SignIn();
  auto hero = AddHero(11), sword = AddPiece(51), other = AddPiece(51);
  auto wear = [&](int64_t piece) {
    return Call(
        Api::Equip::Change::Request{.RevenantIdx = hero, .EquipInfo = {{piece, EquipSlotType::Weapon}}});
  };
  EXPECT_THAT(wear(sword)->UnEquipItemIdxes, ElementsAre());
  // Both pieces go into the weapon slot, so the second pushes out the first, and the answer has to
  // name it.
  EXPECT_THAT(wear(other)->UnEquipItemIdxes, ElementsAre(sword));

  // Equipment[0] is the sword, as it was added first. Its options are written as the server stores
  // them, in a JSON list.
  account().Equipment[0].OptionString = R"([{"IsLock":false,"OptionID":2},{"IsLock":false,"OptionID":3}])";
  Call(Api::Equip::OptionLock::Request{.TargetIdx = sword, .OptionSlot = 0});
  Api::Equip::ChangeOption::Request roll{.TargetIdx = sword};
  // There are no tickets yet. The roll has to be refused before it touches the options.
  EXPECT_EQ(RefusalOf(roll), ErrorCode::ERROR_NOT_ENOUGHT_ITEM_AMOUNT);
  account().Items = {{.ItemId = 7, .Amount = 4}};
  auto rolled = Call(roll);
  // One locked option makes the price 3, so 1 of the 4 tickets is left.
  EXPECT_EQ(rolled->UseItem->Amount, 1);
  auto options = rolled->Equipment.ToEquipOptions();
  EXPECT_EQ(options.at(0).OptionID, 2);
  EXPECT_EQ(options.at(1).OptionID, 4) << "another than the one that was there";
  Call(Api::Equip::OptionLock::Request{.TargetIdx = sword, .OptionSlot = 0});
  account().Items = {{.ItemId = 7, .Amount = 4}};
  roll.OptionSlot = 1;
  EXPECT_EQ(Call(roll)->Equipment.ToEquipOptions().at(0).OptionID, 2) << "only the other one was meant";
  // Only one option is stored, though the configuration gives rarity N two. The roll keeps the
  // locked one and fills the empty place.
  account().Equipment[0].OptionString = R"([{"IsLock":true,"OptionID":2}])";
  account().Items = {{.ItemId = 7, .Amount = 4}};
  roll.OptionSlot = 0;
  EXPECT_EQ(Call(roll)->Equipment.ToEquipOptions().size(), 2u) << "one place was empty";

  using Evolve = Api::Equip::EquipmentEvolution::Request;
  Evolve evolve{.Data = {{static_cast<uint64_t>(sword), {static_cast<uint64_t>(other)}}}};
  // The second piece is still worn by the hero since it replaced the sword, and what is worn can't
  // be melted down.
  EXPECT_EQ(RefusalOf(evolve), ErrorCode::ERROR_EXIST_EQUIPEDEQUIPMENT);
  Call(Api::Equip::Unequip::Request{.TargetIdxes = {other}});
  // One option and one empty place before the fusion. Afterwards the option must still be there,
  // unlocked as it was, and the empty place must be filled.
  account().Equipment[0].OptionString = R"([{"IsLock":false,"OptionID":4}])";
  auto fused = Call(evolve)->EvoTargets.at(0);
  EXPECT_EQ(fused.EquipmentId, 52);
  // The material is gone and the sword lives on as piece 52, the next grade of its group.
  EXPECT_EQ(account().Equipment.size(), 1u);
  options = fused.ToEquipOptions();
  EXPECT_EQ(std::pair(options.at(0).OptionID, options.at(0).IsLock), std::pair(4, false))
      << "it was paid for";
  EXPECT_EQ(options.size(), 2u);
}

TEST_F(EconomyTest, ASummonReachesItsFeaturedHeroInTime) {
  AddSummonBanner(rows, "Pickup", 11);
  // With a rate of "0" hero 12 doesn't come by chance. Only the correction row, which grants a
  // featured hero within 10 summons, can bring him.
  rows.Add<GachaRewardMasterRev>(
      {.GachaRewardID = 2, .GachaRewardGroup = 6, .IsPickUp = true, .RewardID = 12, .Rate = "0"});
  rows.Add<GachaCorrectionMaster>({.id = 1, .Category = "Revenant", .GachaType = "Pickup", .MaxCount = 10});
  SignIn();
  account().Items = {{.ItemId = 2, .Amount = 10}};
  Api::Gacha::Buy::Request summon{.GachaId = 1, .PlayCount = 10};
  auto response = Call(summon);
  EXPECT_EQ(response->RewardData.size(), 10u);
  EXPECT_THAT(response->GetPickupIds, ElementsAre(12));
  // Ten summons cost 9 tickets, so 1 of the 10 is left and the next ten are refused.
  EXPECT_EQ(response->GachaTicket->Amount, 1);
  EXPECT_EQ(RefusalOf(summon), ErrorCode::ERROR_NOT_ENOUGHT_ITEM_AMOUNT);
  EXPECT_EQ(account().Heroes.size(), 10u);
}

TEST_F(EconomyTest, AHeroOfTheHighestRarityComesOnceEvenIfLiberated) {
  rows.Add<ItemMaster>({.id = 3, .ItemType = "MemoryPiece"});
  // Heroes 21 and 22 are two grades of one group. Their PieceId names what is given in place of a
  // hero that is already there.
  for (int grade : {1, 2})
    rows.Add<RevenantMaster>({.id = 20 + grade, .GroupKey = 2, .Rarity = "UR", .Grade = grade, .PieceId = 3});
  AddSummonBanner(rows, "Pickup", 21);
  SignIn();
  // The player owns only the higher grade, and the banner gives the lower one. Comparing hero ids
  // alone would miss that they are the same hero.
  AddHero(22);
  account().Items = {{.ItemId = 2, .Amount = 9}};
  Call(Api::Gacha::Buy::Request{.GachaId = 1, .PlayCount = 10});
  // All ten summons were turned into pieces, so the list of heroes hasn't grown.
  EXPECT_EQ(account().Heroes.size(), 1u);
  EXPECT_GT(ItemCount(3), 0);
}

TEST_F(EconomyTest, MissionsFollowWhatHappens) {
  rows.Add<MissionMaster>(
      {.id = 1, .RepeatType = "Daily", .MissionCompleteConditionId = 1, .RewardGroupKey = 10});
  rows.Add<MissionCompleteConditionMaster>(
      {.Id = 1, .ConditionType = "HeroLevelUp", .ConditionTypeValue = R"({"CompleteValue": 2})"});
  // One daily mission is enough for this milestone, but it has to be claimed: the milestone is
  // still refused after the level-up has completed the mission.
  rows.Add<MissionClearStackRewardMaster>(
      {.Id = 1, .Type = "Daily", .ClearStackCount = 1, .RewardGroupKey = 20});
  SignIn();
  auto hero = AddHero(11);
  Api::Mission::Reward::Request claim{.MissionIds = {1}};
  Api::Mission::StackReward::Request milestone{.RepeatType = MissionRepeatType::Daily, .Step = 1};
  EXPECT_EQ(RefusalOf(claim), ErrorCode::ERROR_MISSION_NOT_COMPLETE);
  Call(Api::Hero::LevelUp::Request{.TargetIdx = hero, .Count = 2});
  EXPECT_EQ(RefusalOf(milestone), ErrorCode::ERROR_NOT_YET_TAKE_MISSION_CLEAR_CUMULATIVE_REWARD);
  Call(claim);
  // A mission that has been claimed is refused with the same code as one that isn't complete.
  EXPECT_EQ(RefusalOf(claim), ErrorCode::ERROR_MISSION_NOT_COMPLETE);
  Call(milestone);
  EXPECT_EQ(account().Goods.Coin, 5);
  EXPECT_EQ(ItemCount(2), 2);
  // The next day sets back the mission's state and also the milestone that was taken.
  server->PassTime(TimeSpan::FromDays(1));
  auto missions = Call(Api::Mission::Info::Request());
  EXPECT_EQ(missions->DailyMissions.at(0).StateType, MissionStateType::Progress);
  EXPECT_EQ(missions->GotDailyCumulativeMissionStep, 0);
}

TEST_F(EconomyTest, AchievementsShowOneLinkOfTheirChain) {
  // Both links count logins. id - 6 makes 7 ask for one login and 8 for two, and the doubled
  // braces are how fmt writes single ones.
  for (int id : {7, 8}) {
    rows.Add<AchievementMaster>(
        {.id = id, .GroupNo = 1, .Order = id, .MissionCompleteConditionId = id, .RewardGroupKey = 10});
    rows.Add<MissionCompleteConditionMaster>(
        {.Id = id,
         .ConditionType = "Login",
         .ConditionTypeValue = fmt::format(R"({{"CompleteValue": {}}})", id - 6)});
  }
  SignIn();
  auto shown = [] {
    std::vector<int> ids;
    auto response = Call(Api::MissionType::Info::Request{.Type = MissionType::Achievement});
    for (auto& mission : response->Data) ids.push_back(mission.MissionId);
    return ids;
  };
  EXPECT_THAT(shown(), ElementsAre(7));
  // The later link is treated as unknown until the one before it has been claimed.
  EXPECT_EQ(RefusalOf(Api::Mission::Reward::Request{.MissionIds = {8}}), ErrorCode::ERROR_NOT_FOUND_MISSION);
  Call(Api::Mission::Reward::Request{.MissionIds = {7}});
  EXPECT_THAT(shown(), ElementsAre(8));
  // One more day is enough for the second link, since the first login counted for it too while it
  // wasn't shown.
  server->PassTime(TimeSpan::FromDays(1));
  Call(Api::Mission::Reward::Request{.MissionIds = {8}});
  EXPECT_EQ(account().Goods.Coin, 10);
}

TEST_F(EconomyTest, ABingoPaysForTilesAndLines) {
  // Tiles are paid from reward group 1 and lines from group 2. There are 12 lines on a board of
  // 25: five rows, five columns and two diagonals.
  rows.Add<BingoMaster>({.Id = 1, .TileRewardGroupID = "1", .LineRewardGroupID = "2", .ItemID = 2});
  for (int i = 0; i < 25; ++i)
    rows.Add<BingoRewardMaster>({.Id = i + 1, .RewardGroupID = 1, .Index = i, .RewardGroupKey = 10});
  for (int i = 0; i < 12; ++i)
    rows.Add<BingoRewardMaster>({.Id = i + 50, .RewardGroupID = 2, .Index = i, .RewardGroupKey = 10});
  SignIn();
  account().Items = {{.ItemId = 2, .Amount = 20}};
  Call(Api::MiniGame::GetBingoGame::Request());
  // Each pick costs one item, which takes 20 down to 8. Twelve picks have to open all 25 tiles, so
  // a pick can open more than the tile it names, and the next free one has to be looked up anew
  // each time.
  for (int pick = 0; pick < 12; ++pick) {
    int tile = 1;
    // Tiles are kept as "1;2;11". With separators put round the list and the number, a search for
    // 1 doesn't stop at 11.
    while (ReplaceAll(";" + account().Bingo->TileOpened + ";", ";", ";;").find(fmt::format(";{};", tile)) !=
           std::string::npos)
      ++tile;
    Call(Api::MiniGame::SelectBingoNumber::Request{.SelectIdx = tile});
  }
  EXPECT_EQ(ItemCount(2), 8);
  // All lines are claimed in one call. Each pays 5 coins on top of the 5 for each tile, and a
  // second claim finds nothing left.
  EXPECT_EQ(Call(Api::MiniGame::GetBingoReward::Request{.LineRewardCount = 12})->Rewards.size(), 12u);
  EXPECT_EQ(account().Goods.Coin, 5 * (25 + 12));
  EXPECT_EQ(RefusalOf(Api::MiniGame::GetBingoReward::Request()), ErrorCode::ERROR_MISSION_NOT_COMPLETE);
}

// As the sample's events are each Monday, so that there is always one.
TEST_F(EconomyTest, ABingoThatIsProlongedKeepsItsBoard) {
  rows.Add<BingoMaster>({.Id = 1, .TileRewardGroupID = "1", .LineRewardGroupID = "1"});
  // Event 4 ends in 8 days and event 5 in 15, so both are running when the board is asked for a
  // day later under the new event.
  for (auto [event, days] : {std::pair(4, 8), {5, 15}})
    rows.Add<EventMaster>(
        {.Id = event, .EndDate = server->Now().AddDays(days).Format("yyyy-MM-dd HH:mm:ss")});
  SignIn();
  Call(Api::MiniGame::GetBingoGame::Request{.EventId = 4});
  // Stands in for progress that was made under event 4.
  account().Bingo->TileOpened = "1;2";
  server->PassTime(TimeSpan::FromDays(1));
  EXPECT_EQ(Call(Api::MiniGame::GetBingoGame::Request{.EventId = 5})->Data->TileOpened, "1;2");
}

TEST_F(EconomyTest, ASeasonThatIsProlongedEndsWithThePassThatThePlayerHas) {
  rows.Add<SeasonPassMaster>({.Id = 1, .Season = 1, .Level = 1, .SeasonPassRewardType = "Paid"});
  rows.Add<EventMaster>({.Id = 3,
                         .EventType = "SeasonPass",
                         .EndDate = server->Now().AddDays(30).Format("yyyy-MM-dd HH:mm:ss"),
                         .Season = 1});
  SignIn();
  Call(Api::User::Lobby::Request());
  account().SeasonPass.ExpireTime -= TimeSpan::FromDays(7).Ticks;  // as the season was when the pass began
  auto lobby = Call(Api::User::Lobby::Request());
  // The row still says 30 days, the pass 23. The lobby has to show the end of the pass, or the
  // client would count down to a date that the pass doesn't reach.
  EXPECT_EQ(lobby->EventList.at(0).EndDate, account().SeasonPass.ExpireTime);
}

// At midnight, though the day goes on until five.
TEST_F(EconomyTest, ASeasonBeginsWithItsOwnPassGoodsAndMissions) {
  SetConfig("WorldResetTime", "05:00:00");
  // Up to 9 products may be drawn, more than there are rows, so the single one found below shows
  // that the other season's was left out.
  SetConfig("KarmaShopConfig", R"({"DrawProductCount": 9})");
  rows.Add<MissionCompleteConditionMaster>(
      {.Id = 1, .ConditionType = "HeroLevelUp", .ConditionTypeValue = R"({"CompleteValue": 9})"});
  rows.Add<MissionCompleteConditionMaster>(
      {.Id = 2, .ConditionType = "AccountLevel", .ConditionTypeValue = R"({"CompleteValue": 9})"});
  // Belongs to the second season's event but asks for the account's level, which isn't a deed that
  // can be counted from a date.
  rows.Add<EventMissionMaster>({.id = 3, .MissionGroupID = 72, .MissionCompleteConditionId = 2});
  for (int season : {1, 2}) {
    // The first season ends on the very date on which the second begins, so at any time one of the
    // two is open.
    NullableString begins = season == 1 ? "" : "2026-03-05", ends = season == 1 ? "2026-03-05" : "";
    rows.Add<SeasonPassMaster>({.Id = season, .Season = season, .SeasonPassRewardType = "Paid"});
    rows.Add<EventMaster>(
        {.Id = season, .EventType = "SeasonPass", .StartDate = begins, .EndDate = ends, .Season = season});
    // EventTargetID leads to the mission group, 71 or 72, and ProductTargetID to the shop tab with
    // the event's goods.
    rows.Add<EventMaster>({.Id = 10 + season,
                           .EventType = "EventRevenantGacha",
                           .EventTargetID = 70 + season,
                           .ProductTargetID = 9,
                           .StartDate = begins,
                           .EndDate = ends});
    rows.Add<EventMissionMaster>(
        {.id = season, .MissionGroupID = 70 + season, .MissionCompleteConditionId = 1});
    rows.Add<ShopProductInfoMaster>(
        {.id = season, .TapMenuID = 9, .StartDate = begins, .EndDate = ends, .Enable = true});
    rows.Add<ShopKarmaMaster>({.id = season, .Prob = 1, .StartDate = begins, .EndDate = ends});
    rows.Add<ShopPopUpProductInfoMaster>({.id = 50 + season,
                                          .ConditionType = "SaleTime",
                                          .StartDate = begins,
                                          .EndDate = ends,
                                          .Enable = true});
  }
  SignIn();
  auto hero = AddHero(11);
  for (int season : {1, 2}) {
    Call(Api::Hero::LevelUp::Request{.TargetIdx = hero, .Count = 1});
    EXPECT_EQ(Call(Api::User::SeasonPass::Request())->Data.at(0).SeasonPassId, season);
    std::vector<int> counts;
    auto missions = Call(Api::MissionType::Info::Request{.Type = MissionType::Event});
    for (auto& mission : missions->Data) counts.push_back(mission.Value);
    // The level is shown as it stands, in both turns. The first season's mission stays at 1
    // although the hero rises again in the second turn, and the second season's goes from 0 to 1.
    EXPECT_THAT(counts, ElementsAre(account().Info.Level, 1, season - 1))
        << "no deed counts before its event or after it";
    auto goods = Call(Api::MiniGame::GetEventShop::Request{.EventId = 10 + season})->ShopProducts;
    // Asserted rather than expected, because the next line reads the first element.
    ASSERT_EQ(goods.size(), 1u);
    EXPECT_EQ(goods[0].ProductId, season);
    // Drops the products drawn in the turn before, so that the shop has to draw again.
    account().KarmaShop.clear();
    auto karma = Call(Api::Karma::Info::Request())->Products;
    ASSERT_EQ(karma.size(), 1u);
    EXPECT_EQ(karma[0].ProductId, season);
    EXPECT_FALSE(account().Offers.contains(52)) << "it comes on the first day that begins in its season";
    // Thirteen hours lead from the first season past midnight, but not yet past five. The second
    // step then crosses five, and only that new day brings offer 52.
    server->PassTime(TimeSpan::FromSeconds(13 * 3600));
  }
  EXPECT_THAT(Call(Api::User::Lobby::Request())->NewPopupProducts, testing::Contains(52));
}

TEST_F(EconomyTest, TheNextAlbumMayNumberItsPlacesOn) {
  // EventTargetID picks album 2, whose places are numbered 5 and 6 instead of starting anew.
  rows.Add<EventMaster>({.Id = 4, .EventType = "EventCollect", .EventTargetID = 2});
  rows.Add<EventCollectMaster>({.Id = 1, .Group = 1, .CollectItemID = 2});
  for (int place : {5, 6})
    rows.Add<EventCollectMaster>(
        {.Id = place, .Group = 2, .CollectSlotID = place, .CollectItemID = 2, .ClearReward = 1});
  SignIn();
  account().Items = {{.ItemId = 2, .Amount = 2}};
  // The places are filled in reverse, yet stored in the order of the rows. No row of this album
  // has a place 2: that call claims the reward for the whole.
  for (int place : {6, 5, 2})
    Call(Api::MiniGame::GetCollectReward::Request{.CollectId = 4, .SlotIdx = place});
  EXPECT_EQ(account().Collection->SlotsCollected, "5;6");
  EXPECT_EQ(account().Goods.Coin, 5) << "for the whole";

  // One that was begun when its rows stood in another order, and there was one more.
  account().Collection->SlotsCollected = "7;6;-1";
  // Lets the reward for the whole be paid once more, which takes the coins from 5 to 10.
  account().Collection->ClearRewardId = 0;
  // One item is enough, as place 6 is already filled. Place 7 no longer has a row and has to
  // vanish from the list.
  account().Items = {{.ItemId = 2, .Amount = 1}};
  for (int place : {5, 2}) Call(Api::MiniGame::GetCollectReward::Request{.CollectId = 4, .SlotIdx = place});
  EXPECT_EQ(account().Collection->SlotsCollected, "5;6");
  EXPECT_EQ(account().Goods.Coin, 10);
}

}  // namespace
}  // namespace Sandbox

/*
 * Checks the arithmetic and choices behind a summon: how it is paid, how far the guarantee is,
 * which text a banner shows, how shards are shared and which rarity colours the opening. Each test
 * builds a product or a list of rewards in memory and asks the small classes for their answer,
 * which depends on table rows as well. Rows last as long as the fixture; tickets are kept outside
 * it and must be removed.
 */
#include <gmock/gmock.h>

#include "master/shop_masters.h"
#include "master/summon_masters.h"
#include "scenes/summons/summon_haul.h"
#include "scenes/summons/summon_product.h"
#include "support/master_rows.h"
#include "userdata/items/user_item_model.h"

namespace Korvane {
namespace {

class SummonsTest : public testing::Test {
 protected:
  static constexpr int gems = 2, goldenTicket = 12, ticket = 15;
  static constexpr int common = 100121, featured = 100441, legend = 100751, piecesOfLegend = 10007;

  SummonsTest() {
    rows.Add<ItemMaster>({.id = gems, .ItemType = "Moonstone"});
    rows.Add<ItemMaster>({.id = 5, .ItemType = "MemoryShard"});
    rows.Add<ItemMaster>({.id = 6, .ItemType = "OblivionShard"});
    rows.Add<ItemMaster>({.id = goldenTicket, .ItemType = "RevenantSummonSpecial"});
    rows.Add<ItemMaster>({.id = ticket, .ItemType = "EquipmentSummon"});
    rows.Add<RevenantMaster>({.id = common, .Rarity = "R"});
    rows.Add<RevenantMaster>({.id = featured, .Rarity = "SSR"});
    rows.Add<RevenantMaster>({.id = legend, .Rarity = "UR"});
  }
  ~SummonsTest() override {
    for (int item : {goldenTicket, ticket}) UserItemUseCase().Remove(item);
  }

  static Reward Hero(int id) { return std::make_shared<RewardRevenant>(RevenantPacket{.RevenantId = id}); }
  static Reward Pieces(int id) { return std::make_shared<RewardItem>(ItemRewardPacket{.ItemId = id}); }
  static Reward Goods(GoodsType type, int count) {
    return std::make_shared<RewardGoods>(GoodsRewardPacket{.GoodsType = type, .Value = count});
  }

  MasterRows rows;
};

TEST_F(SummonsTest, TheItemOfAPriceDecidesHowItIsPaid) {
  using enum GachaEnableType;
  struct Case {
    int item, tickets, moonstones, onyx;
    GachaEnableType kind;
  };
  // One currency has to cover the whole price: 9 moonstones and 9 onyx lead to the shop, though
  // they make 18 together. Gems don't stand in for missing tickets either. The order matters,
  // since tickets stay from case to case: the one without any must come before those with 9 and
  // 10.
  for (auto each : {Case{gems, 0, 10, 0, MoonStone},
                    {gems, 0, 9, 10, Onyx},
                    {gems, 0, 9, 9, Shop},
                    {ticket, 0, 99, 99, Shop},
                    {ticket, 9, 99, 99, Shop},
                    {ticket, 10, 0, 0, Invitation},
                    {goldenTicket, 10, 0, 0, SpeciailInvitation}}) {
    if (each.tickets > 0) UserItemUseCase().Update(ItemPacket{.ItemId = each.item, .Amount = each.tickets});
    GachaModel product({.RequiredItemID = each.item, .RequiredAmount1 = 2, .RequiredAmount10 = 10});
    UserDataModel account({});
    account.UpdateFreeGem(each.moonstones);
    account.UpdatePayGem(each.onyx);
    auto price = SummonPrice::Of(product, GachaPlayCount::play10, account);
    EXPECT_EQ(price.Kind, each.kind) << each.item << " " << each.tickets << " " << each.moonstones;
    // The price for ten plays is given even when the account can't pay it.
    EXPECT_EQ(price.Amount, 10);
  }
}

TEST_F(SummonsTest, TheGuaranteeCountsUpToItsRow) {
  rows.Add<GachaCorrectionMaster>({.id = 1, .Category = "Revenant", .GachaType = "Pickup", .MaxCount = 100});
  auto remaining = [](GachaType type, uint8_t count) {
    GachaModel product(
        {.InventoryType = InventoryType::Revenant, .GachaType = type, .PlayGachaCount = count});
    return SummonGuarantee::Of(product).Remaining();
  };
  // The row gives 100 - 95 = 5, and past its end the count stays at 0 instead of going to -20.
  // Event has no row and falls back to 80, so 80 - 30 = 50.
  EXPECT_EQ(remaining(GachaType::Pickup, 95), 5);
  EXPECT_EQ(remaining(GachaType::Pickup, 120), 0);
  EXPECT_EQ(remaining(GachaType::Event, 30), 50);
}

TEST_F(SummonsTest, OnlyABannerThatFeaturesSomethingCountsDown) {
  rows.Add<ShopGachaInfoMaster>({.id = 7, .DescKey = "one of yours"});
  GachaEntity banner{
      .ProductId = 7, .GachaType = GachaType::Pickup, .DescKey = "sure within {0}", .PlayGachaCount = 10};
  // Builds the product anew on each call, so the changes made to the banner below are seen.
  auto shown = [&] { return SummonProduct(GachaModel(banner)).Description(); };
  // Nothing is featured yet, so the 10 plays aren't taken off. With a featured hero it is 80 - 10
  // = 70.
  EXPECT_EQ(shown(), "sure within 80");
  banner.PickupInfos = {{.PickupTargetId = featured}};
  EXPECT_EQ(shown(), "sure within 70");
  // Once the banner has a target to pick, the text comes from the row whose id is the product's.
  banner.PickupTargetInfo = std::make_shared<GachaPickupTargetPacket>();
  EXPECT_EQ(shown(), "one of yours");
}

TEST_F(SummonsTest, ShardsAreSharedAmongTheResults) {
  std::vector rewards{Hero(common),
                      Hero(featured),
                      Hero(featured),
                      Pieces(piecesOfLegend),
                      Goods(GoodsType::MemoryShard, 30),
                      Goods(GoodsType::OblivionShard, 9)};
  SummonHaul haul(InventoryType::Revenant, rewards, {featured});
  // The two goods are counted as shards and not as results, which leaves four of six.
  EXPECT_EQ(haul.Results().size(), 4u);
  EXPECT_EQ(haul.Shards(), (SummonShards{30, 9}));
  // The 9 oblivion shards go to all four results, rounded down to 2 each. The 30 memory shards go
  // only to the two featured heroes, 15 each.
  EXPECT_EQ(haul.ShareOf(rewards[0]), (SummonShards{0, 2}));
  EXPECT_EQ(haul.ShareOf(rewards[1]), (SummonShards{15, 2}));
  EXPECT_EQ(SummonHaul(InventoryType::Revenant, rewards, {}).Shards(), (SummonShards{0, 9}));
}

TEST_F(SummonsTest, PiecesColourTheOpeningOnlyWithoutHeroes) {
  auto top = [](std::vector<Reward> rewards) {
    return SummonHaul(InventoryType::Revenant, rewards, {}).TopRarity();
  };
  // The pieces alone would give 5, but with heroes present only the heroes count, and SSR is 4.
  EXPECT_EQ(top({Hero(common), Hero(featured), Pieces(piecesOfLegend)}), 4);
  EXPECT_EQ(top({Pieces(10001), Pieces(piecesOfLegend)}), 5);
  EXPECT_EQ(top({Pieces(10024)}), 1);
  // Until a row names these pieces by PieceId they rank lowest, at 1; its SR then makes them 3.
  rows.Add<RevenantMaster>({.id = 102431, .GroupKey = 1024, .Rarity = "SR", .PieceId = 10024});
  EXPECT_EQ(top({Pieces(10024)}), 3);
  EXPECT_EQ(top({}), -1);
}

}  // namespace
}  // namespace Korvane

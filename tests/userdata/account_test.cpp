/*
 * Tests how account data is stored, changed and published. Entities sit in one shared repository,
 * from which use cases make models, and what is written back there is seen by whoever asks next.
 * Recovering points and daily tickets are computed from stamps against the server clock, which the
 * tests set by hand. The cost of levels is summed from master rows and compared with held items
 * and balances, so those rows have to be added first.
 */
#include "engine_test.h"
#include "framework/data/config/server_time.h"
#include "master/equip_masters.h"
#include "master/world_masters.h"
#include "support/master_rows.h"
#include "userdata/account/user_daily_ticket_model.h"
#include "userdata/account/user_data_model.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/equipment/data_equip_level.h"
#include "userdata/items/upgrade_table.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

class AccountTest : public EngineTest {
 protected:
  AccountTest() { ServerTime::SetNow(DateTime::Of(2024, 5, 6, 12).Ticks); }
  ~AccountTest() override { RepositoryMain::Reset(); }

  RepositoryMain& account = RepositoryMain::Instance();
  MasterRows rows;
};

TEST_F(AccountTest, StoredThingsKeepTheirPlaceOrGoToTheEnd) {
  auto keys = [](auto& repository, auto key) {
    std::vector<int64_t> keys;
    for (auto& item : repository.GetAll()) keys.push_back((*item).*key);
    return keys;
  };
  account.Item.Set({{.ItemId = 1}, {.ItemId = 2}, {.ItemId = 3}});
  account.Item.Set({.Count = 7, .ItemId = 2});
  EXPECT_THAT(keys(account.Item, &UserItemEntity::ItemId), ElementsAre(1, 2, 3));
  EXPECT_EQ(7, account.Item.Get(2)->Count);
  account.Item.Get(2)->Count = 8;
  EXPECT_EQ(8, account.Item.GetAll()[1]->Count) << "what Get returns is what is stored";

  // Unlike items, a character that is set again moves to the end: 1, 2, 3 becomes 2, 3, 1, and
  // removing 2 leaves 3, 1.
  account.Character.Set({{.Uid = 1}, {.Uid = 2}, {.Uid = 3}});
  account.Character.Set({.Uid = 1});
  account.Character.Remove(2);
  EXPECT_THAT(keys(account.Character, &UserCharacterEntity::Uid), ElementsAre(3, 1));
  EXPECT_EQ(nullptr, account.Character.Get(2));

  account.WorldInfo.Set({{.WorldId = 1}, {.WorldId = 2}});
  // A list is merged by key and doesn't replace what is stored: 1 stays, 2 is overwritten in its
  // place and 3 is appended.
  account.WorldInfo.Set(std::vector<UserWorldInfoEntity>{{.WorldId = 2, .IsClear = true}, {.WorldId = 3}});
  EXPECT_THAT(keys(account.WorldInfo, &UserWorldInfoEntity::WorldId), ElementsAre(1, 2, 3));
  EXPECT_TRUE(account.WorldInfo.Get(2)->IsClear);
}

TEST_F(AccountTest, EverybodyHoldsTheSameAccount) {
  UserDataUseCase users;
  EXPECT_EQ(nullptr, users.GetModel());
  account.User.Set({.Nickname = "Ann", .Gold = 100});
  auto model = users.GetModel();
  std::vector<int64_t> gold;
  model->OnUpdateGold.Subscribe([&](int64_t balance) { gold.push_back(balance); });
  // Five billion doesn't fit into 32 bits, so a narrowing on the way from the update to the event
  // would show.
  model->UpdateCurrency(GoodsType::Coin, 5'000'000'000);
  model->Update(GoodsBagPacket{.Coin = 3, .Onyx = 4, .Karma = 5});
  EXPECT_THAT(gold, ElementsAre(5'000'000'000, 3));
  users.GetModel()->UpdateWorldChallengeCount({.WorldGroupId = 7, .EnterableCount = 2});
  users.Update(*model);
  EXPECT_EQ(3, users.GetModel()->Gold);
  EXPECT_EQ("Ann", users.GetModel()->UserName());
  EXPECT_EQ(2, users.GetModel()->WorldChallengeCounts.at(0).EnterableCount) << "changed elsewhere meanwhile";
}

TEST_F(AccountTest, KnowsWhatItCanPay) {
  UserDataModel model({.Gold = 10, .FreeGem = 5'000'000'000});
  EXPECT_TRUE(model.HasPriceAmount(GoodsType::Coin, 10));
  EXPECT_FALSE(model.HasPriceAmount(GoodsType::Coin, 11));
  EXPECT_TRUE(model.HasPriceAmount(GoodsType::IAP, 99));
  EXPECT_TRUE(model.HasPriceAmount(GoodsType::None, 0));
  EXPECT_FALSE(model.HasPriceAmount(GoodsType::None, 1));
  EXPECT_EQ(5'000'000'000, model.GetCurrencyAmount(E_ItemType::Moonstone));
  EXPECT_EQ(0, model.GetCurrencyAmount(E_ItemType::Equip));
  EXPECT_TRUE(UserDataModel::IsCurrency(E_ItemType::Karma));
  EXPECT_FALSE(UserDataModel::IsCurrency(E_ItemType::EquipOptionTicket));
}

TEST_F(AccountTest, KeepsOneEntryOfEachKind) {
  UserDataModel model({.FreeGachaRemainTime = {{InventoryType::Revenant, ServerTime::NowDateTime()}}});
  for (int story : {1, 2}) model.UpdateRevenantCollection({.RevenantGroupId = 7, .StoryId = story});
  // Group 8 has no entry and this overload doesn't add one, so the list still holds just group 7
  // with its later story.
  model.UpdateRevenantCollection(8, 1);
  ASSERT_EQ(1u, model.RevenantCollection.size());
  EXPECT_EQ(2, model.RevenantCollection[0].StoryId);
  for (uint8_t count : {1, 2}) model.UpdateWorldChallengeCount({.WorldGroupId = 7, .EnterableCount = count});
  ASSERT_EQ(1u, model.WorldChallengeCounts.size());
  EXPECT_EQ(2, model.WorldChallengeCounts[0].EnterableCount);
  // One available kind is enough. The instant for Revenant equals now, which already counts as
  // due, while Equipment has no entry and offers nothing.
  EXPECT_TRUE(model.IsAvailableFreeGacha({InventoryType::Equipment, InventoryType::Revenant}));
  EXPECT_FALSE(model.IsAvailableFreeGacha({InventoryType::Equipment}));
}

TEST_F(AccountTest, PointsComeBackWithTime) {
  rows.Add<AdmissionTicketMaster>({.Id = 1, .TicketType = "Elixir", .MaxCount = 30, .ChargingTime = 300});
  rows.Add<AdmissionTicketMaster>({.Id = 2, .TicketType = "Invasion", .MaxCount = 3, .ChargingTime = 3600});
  auto now = ServerTime::NowSec();
  // At 300 seconds a point, 899 seconds give 2 points and 299 over: 5 becomes 7, and 23 * 300 -
  // 299 = 6601 seconds are left to the cap of 30. Held points above the cap stay, but gains stop
  // at it. A stamp 600 seconds ahead takes points away, down to 0 at the lowest, and leaves 29 *
  // 300 + 600 = 9300.
  struct {
    int held;
    int64_t stampAgo;
    int points, secondsToFull;
  } cases[] = {{5, 899, 7, 6601}, {35, 899, 35, 0}, {29, 3600, 30, 0}, {1, -600, 0, 9300}, {5, 0, 5, 7500}};
  for (auto& c : cases) {
    UserRecoveryModel model(
        {.RecoveryType = AdmissionTicketType::Elixir, .CurrentPoint = c.held, .StampTime = now - c.stampAgo});
    EXPECT_EQ(c.points, model.GetPointByTimeElapsed()) << c.held;
    EXPECT_EQ(c.secondsToFull, model.CalcSecondsUntilFillPoint()) << c.held;
    // Points and stamp must be stored as a matching pair, or the same seconds would earn points
    // again after loading.
    UserRecoveryModel stored(model.ToEntity());
    EXPECT_EQ(c.points, stored.GetPointByTimeElapsed()) << "storing credits nothing twice";
  }
  // The stamp is the start of an interval whose end is given: a point due in 100 seconds at 300
  // each began 200 seconds ago. Without an end, Elixir starts now and Invasion 12 hours back,
  // which is midnight, as the fixture's clock stands at noon.
  auto next = (now + 100) * TicksPerSecond;
  EXPECT_EQ(now + 100 - 300, RecoveryTypeHelper::ToStampTime(next, AdmissionTicketType::Elixir));
  EXPECT_EQ(now + 100 - 3600, RecoveryTypeHelper::ToStampTime(next, AdmissionTicketType::Invasion));
  EXPECT_EQ(now, RecoveryTypeHelper::ToStampTime(0, AdmissionTicketType::Elixir));
  EXPECT_EQ(now - 12 * 3600, RecoveryTypeHelper::ToStampTime(0, AdmissionTicketType::Invasion));
}

TEST_F(AccountTest, DailyTicketsAreFilledUpOnceADay) {
  UserDailyTicketModel tickets(
      {.MaxCount = 3, .Current = 1, .RemainSec = 60, .StampTime = ServerTime::Now()});
  std::vector<int> shown;
  tickets.OnUpdateTicket.Subscribe([&](int count) { shown.push_back(count); });
  ServerTime::SetNow(ServerTime::Now() + 60 * TicksPerSecond);
  // Exactly 60 seconds isn't past the deadline yet. Ten seconds later the first Process fills up
  // to 3 and the second does nothing. The next deadline is a day after the old one, not after the
  // call, hence 86400 - 10.
  tickets.Process();
  EXPECT_EQ(1, tickets.Current);
  ServerTime::SetNow(ServerTime::Now() + 10 * TicksPerSecond);
  tickets.Process();
  tickets.Process();
  tickets.Use();
  EXPECT_THAT(shown, ElementsAre(3, 2));
  EXPECT_EQ(86400 - 10, tickets.SecondsLeft());
}

TEST_F(AccountTest, ItemsAreCountedByWhatTheServerSaysIsHeld) {
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  rows.Add<ItemMaster>({.id = 2, .ItemType = "Material"});
  rows.Add<ItemMaster>({.id = 3, .ItemType = "Material"});
  rows.Add<ItemMaster>({.id = 4, .ItemType = "Elixir"});
  rows.Add<ItemMaster>({.id = 5, .ItemType = "Equip"});
  UserItemUseCase items;
  items.Set({.Count = 7, .ItemId = 3});
  EXPECT_EQ(12, items.Update(ItemRewardPacket{.ItemId = 3, .Value = 5, .TotalValue = 12})->Count);
  EXPECT_EQ(nullptr, items.GetModel(E_ItemType::Material)) << "the first kind isn't held";
  // An amount of 0 removes the stack from the list, yet asking for it by id still gives a model
  // with a count of 0 and not null.
  items.Update(ItemPacket{.ItemId = 3, .Amount = 0});
  EXPECT_TRUE(items.GetAll().empty());
  EXPECT_EQ(0, items.GetModel(3)->Count);

  auto gain = [](int id) { return UserItemModel({.Count = 2, .ItemId = id}).ToRewardItem(); };
  EXPECT_EQ(RewardType::Goods, gain(1)->Type);
  EXPECT_EQ(RewardType::Item, gain(2)->Type);
  EXPECT_EQ(RewardType::AdmissionTicket, gain(4)->Type);
  EXPECT_EQ(nullptr, gain(5));
  EXPECT_EQ(nullptr, gain(99));
}

TEST_F(AccountTest, EveryStoredItemCountIsPublished) {
  rows.Add<ItemMaster>({.id = 3, .ItemType = "Material"});
  UserItemUseCase items;
  std::vector<int64_t> counts;
  items.OnUpdateCount.Subscribe([&](int64_t count) { counts.push_back(count); });
  auto stack = items.Update(ItemPacket{.ItemId = 3, .Amount = 7});
  items.Update(*stack);
  // Add and Remove publish nothing themselves; storing the stack publishes 7 + 5 - 2 = 10. The
  // store before it changed nothing and still published 7.
  stack->Add(5);
  stack->Remove(2);
  items.Update(*stack);
  EXPECT_THAT(counts, ElementsAre(7, 7, 10));
}

TEST_F(AccountTest, OfTwoRecoveriesOfOneTypeTheFirstStays) {
  UserRecoveryEntity first, second;
  first.RecoveryType = second.RecoveryType = AdmissionTicketType::Elixir;
  first.StampTime = 100;
  account.Recovery.Set(std::vector{first, second});
  EXPECT_TRUE(Logged("invalid recovery Key : Elixir"));
  ASSERT_EQ(1u, account.Recovery.GetAll().size());
  // 160 is the first entry's stamp of 100 plus 60; the second was given no stamp.
  EXPECT_EQ(160, UserRecoveryUseCase().GetAll()[0]->GetRemainTime());
}

TEST_F(AccountTest, ALevelCostsItsItemsAndCurrencies) {
  rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin"});
  rows.Add<ItemMaster>({.id = 2, .ItemType = "Material"});
  auto row = [](const char* type, const char* item, int count) {
    Row<EquipLevelMaster> row = std::make_shared<EquipLevelMaster>(
        EquipLevelMaster{.RewardType = type, .Param1 = item, .Param2 = count});
    return row;
  };
  // Param1 holds a currency's name for Goods but an item id for Item, which is why Sand throws
  // below.
  std::vector first{row("Goods", "Coin", 100), row("Item", "2", 3)}, second{row("Goods", "Coin", 50)};
  UpgradeTable cost(first);
  cost.Add(second);
  EXPECT_EQ(150, cost.GetItemCount(E_ItemType::Coin));
  UserItemUseCase items;
  UserDataModel rich({.Gold = 150});
  EXPECT_FALSE(cost.IsHaveItem(items, rich));
  items.Set({.Count = 3, .ItemId = 2});
  EXPECT_TRUE(cost.IsHaveItem(items, rich));
  // Item 1 is the coin, so the price rises to 151, above the 150 held. Taking the second level
  // away leaves 101.
  cost.AddItem(1, 1);
  EXPECT_FALSE(cost.IsHaveItem(items, rich));
  cost.Remove(second);
  EXPECT_EQ(101, cost.GetItemCount(E_ItemType::Coin));
  EXPECT_THROW(UpgradeTable(std::vector{row("Item", "Sand", 1)}), FormatError);
}

TEST_F(AccountTest, EachBalanceGoesUpAndDownAndPaysItsOwnPrices) {
  using Model = UserDataModel;
  const struct {
    void (Model::*add)(int), (Model::*remove)(int);
    E_ShopPayType payment;
  } currencies[] = {
      {&Model::AddCoin, &Model::RemoveCoin, E_ShopPayType::Coin},
      {&Model::AddFreeGem, &Model::RemoveFreeGem, E_ShopPayType::FreeGem},
      {&Model::AddPayGem, &Model::RemovePayGem, E_ShopPayType::PayGem},
      {&Model::AddKarma, &Model::RemoveKarma, E_ShopPayType::Karma},
      {&Model::AddMemoryShard, &Model::RemoveMemoryShard, E_ShopPayType::MemoryShard},
      {&Model::AddOblivionShard, &Model::RemoveOblivionShard, E_ShopPayType::OblivionShard},
  };
  for (auto [add, remove, payment] : currencies) {
    Model user({});
    (user.*add)(10);
    (user.*remove)(3);
    // 10 - 3 leaves 7, which must pay a price of 7 in its own kind and in no other.
    for (auto kind : EnumValues<E_ShopPayType>()) EXPECT_EQ(user.HasPriceAmount(kind, 7), kind == payment);
    EXPECT_FALSE(user.HasPriceAmount(payment, 8));
    EXPECT_TRUE(user.HasPriceAmount(E_ShopPayType::Cash, 0));
  }
}

TEST_F(AccountTest, TheItemsOfLevelsAddUp) {
  rows.Add<ItemMaster>({.id = 4, .ItemType = "Material"});
  rows.Add<EquipLevelMaster>({.id = 1, .Param1 = "4", .Param2 = 3});
  account.Item.Set({.Count = 5, .ItemId = 4});
  DataEquipLevel cost(EquipLevelMaster::Get(1));
  // Item 0 is left out, as the single entry in NeedItems shows. Adding the same level again merges
  // into that entry: 3 + 3 = 6, more than the 5 held.
  cost.AddItem(0, 9);
  EXPECT_TRUE(cost.IsHaveItem(UserItemUseCase()));
  cost.Add(*cost.Master);
  EXPECT_EQ(cost.NeedItems.size(), 1u);
  EXPECT_FALSE(cost.IsHaveItem(UserItemUseCase()));
}

}  // namespace
}  // namespace Korvane

/*
 * Checks how rewards are built from table words, server records, master rows and mail attachments,
 * and how they are summed and shown. Server records, rows and attachments all end up as a shared
 * base object, which Get casts to one kind, giving null for another. Rows and attachments refer to
 * items by id, so the fixture fills the item table first. A single record that can't be turned
 * into a reward gives null, while an attachment of a mail keeps its place in the list.
 */
#include "data/config/global_config.h"
#include "data/rewards/data_reward.h"
#include "data/rewards/reward_extension.h"
#include "engine_test.h"
#include "master/config_masters.h"
#include "master/hero_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

using RewardExtension::Get;
using testing::SizeIs;

class RewardsTest : public EngineTest {
 protected:
  RewardsTest() {
    _rows.Add<ItemMaster>({.id = 1, .ItemType = "Coin", .NameKey = "Coins", .Icon = "Icon_Coin"});
    _rows.Add<ItemMaster>({.id = 2, .ItemType = "AccountExp"});
    _rows.Add<ItemMaster>(
        {.id = 3, .ItemType = "MemoryPiece", .NameKey = "Piece", .LocationKey = "Shop;Event"});
    _rows.Add<ItemMaster>({.id = 4, .ItemType = "Elixir"});
    _rows.Add<ItemMaster>({.id = 5, .ItemType = "Equipment"});
  }

  MasterRows _rows;
};

TEST_F(RewardsTest, ItemsAreReadFromTheTablesWords) {
  // A ticket names its type in the first word; an Item, below, gives an id there and a count after
  // it.
  EXPECT_EQ(E_ItemType::Elixir, DataItem("AdmissionTicket", {"Elixir", "7"}).ItemType);
  DataItem pieces("Item", {"3", "20"});
  EXPECT_EQ(std::pair(3, 20), std::pair(pieces.ItemId, pieces.Count));
  // Id 3 exists in the item table, but a Revenant's number isn't an item id.
  EXPECT_EQ(nullptr, DataItem("Revenant", {"3", "1"}).Master);
  EXPECT_EQ(9, DataItem(RewardMaster{.AssetId = 1, .param2 = 9}).Count);
  EXPECT_EQ(0, DataItem(RewardMaster{.AssetId = 99, .param2 = 9}).Count);
}

TEST_F(RewardsTest, AreReadFromTheServersRecords) {
  auto coins = RewardExtension::ToRewardBase(
      RewardPacket{.Cause = "Battle",
                   .Type = RewardType::Goods,
                   .CauseType = CauseType::FieldDrop,
                   .Data = R"({"GoodsType":1,"Value":5,"TotalValue":5000000000})"});
  EXPECT_EQ("Battle", coins->Cause);
  EXPECT_EQ(CauseType::FieldDrop, coins->CauseType);
  EXPECT_EQ(5000000000, Get<RewardGoods>(coins)->Data->TotalValue);
  EXPECT_TRUE(Get<RewardGoods>(coins)->HasType({GoodsType::Onyx, GoodsType::Coin}));
  EXPECT_EQ(nullptr, Get<RewardItem>(coins));
  // The count comes from Value, 5, not from TotalValue.
  EXPECT_EQ(5, RewardExtension::GetDataItem(coins)->Count);
  EXPECT_EQ(nullptr, RewardExtension::GetDataEquip(coins));

  // Without Data the kind is still known, so there is an object, but callers must expect its Data
  // to be null. Unreadable Data, below, gives no object at all.
  auto empty = RewardExtension::ToRewardBase(RewardPacket{.Type = RewardType::Exp});
  EXPECT_EQ(nullptr, Get<RewardExp>(empty)->Data);
  EXPECT_EQ(nullptr, RewardExtension::GetDataItem(empty));
  EXPECT_EQ(nullptr, RewardExtension::ToRewardBase(RewardPacket{.Type = RewardType::Item, .Data = "{"}));
  EXPECT_EQ(nullptr, RewardExtension::ToRewardBase(RewardPacket{.Type = static_cast<RewardType>(77)}));
}

TEST_F(RewardsTest, AreMadeFromTheRowsThatPromiseThem) {
  // The id lives in the lambda and grows with each call, in the order of the calls; the eighth,
  // InventorySlot, is therefore reward id 8 in the log.
  auto reward = [&, id = 0](const char* type, int asset, const char* target = "") mutable {
    RewardMaster row{.Id = ++id,
                     .GroupKey = 9,
                     .AssetId = asset,
                     .RewardType = type,
                     .param1 = target,
                     .param2 = 100,
                     .param4 = 20};
    _rows.Add<RewardMaster>(row);
    return RewardMasterExtension::ToRewardBase(RewardMaster::Get(id));
  };
  EXPECT_EQ(ExpType::AccountExp, Get<RewardExp>(reward("Exp", 2))->Data->ExpType);
  auto coins = Get<RewardGoods>(reward("Goods", 1))->Data;
  EXPECT_EQ(GoodsType::Coin, coins->GoodsType);
  // param2 plus param4: 100 + 20.
  EXPECT_EQ(120, coins->Value) << "with the bonus";
  // param2 is 100 here too, yet a revenant made from a row starts at level 1; equipment takes its
  // level from param2.
  EXPECT_EQ(1, Get<RewardRevenant>(reward("Revenant", 70))->Data->Level);
  EXPECT_EQ(100, Get<RewardEquipment>(reward("Equipment", 80))->Data->Level);
  auto piece = Get<RewardItem>(reward("Item", 3))->Data;
  EXPECT_EQ(ItemType::MemoryPiece, piece->ItemType);
  // Items get no bonus: param4 is left out.
  EXPECT_EQ(100, piece->TotalValue);
  // The ticket type is named in param1; the asset id is 0.
  EXPECT_EQ(AdmissionTicketType::Invasion,
            Get<RewardAdmissionTicket>(reward("AdmissionTicket", 0, "Invasion"))->Data->TicketType);
  EXPECT_EQ(90, Get<RewardCosmtic>(reward("Cosmetic", 90))->Data->CosmeticID);
  EXPECT_EQ(nullptr, reward("InventorySlot", 1));
  EXPECT_TRUE(Logged("Not found reward type. type : InventorySlot, reward id : 8"));
  EXPECT_EQ(nullptr, RewardMasterExtension::ToRewardBase(nullptr));
  // Eight rows are in group 9; the one that couldn't be turned into a reward is left out.
  EXPECT_THAT(RewardMasterExtension::ToRewardBases(9), SizeIs(7));
}

TEST_F(RewardsTest, AreSummedUpByWhatTheyGive) {
  auto exp = [](ExpType type, int value) {
    return std::make_shared<RewardExp>(ExpPacket{.ExpType = type, .Value = value});
  };
  auto sums = RewardExtension::SummedUp(
      {exp(ExpType::AccountExp, 5), exp(ExpType::SeasonPassExp, 7), exp(ExpType::AccountExp, 10)});
  ASSERT_THAT(sums, SizeIs(2));
  // 5 + 10, in the place where the type first came up.
  EXPECT_EQ(15, Get<RewardExp>(sums[0])->Data->Value);
  EXPECT_EQ(7, Get<RewardExp>(sums[1])->Data->Value);
}

TEST_F(RewardsTest, AreAttachedToMails) {
  EXPECT_THAT(MainRewardExtension::ToRewardBase(MailPacket()), SizeIs(0));
  EXPECT_THAT(MainRewardExtension::ToRewardBase(MailPacket{.MailIdx = 5, .AttachedItems = "["}), SizeIs(0));
  EXPECT_TRUE(Logged("attachments of mail 5"));
  MailPacket mail{.AttachedItems = R"([{"RewardType":2,"Param1":1,"Param2":100,"Param4":20},
                                       {"RewardType":5,"Param1":3,"Param2":100,"Param4":20},
                                       {"RewardType":3,"Param1":70,"Param2":6},
                                       {"RewardType":77,"Param1":5},
                                       {"RewardType":8,"Param1":2,"Param2":10}])"};
  auto rewards = MainRewardExtension::ToRewardBase(mail);
  ASSERT_THAT(rewards, SizeIs(5));
  EXPECT_EQ(120, Get<RewardGoods>(rewards[0])->Data->TotalValue);
  EXPECT_EQ(100, Get<RewardItem>(rewards[1])->Data->Value);
  // Unlike a reward row, an attachment gives the level, in Param2.
  EXPECT_EQ(6, Get<RewardRevenant>(rewards[2])->Data->Level);
  EXPECT_EQ(nullptr, RewardExtension::GetDataItem(rewards[3])) << "unknown, but it can be collected";
  EXPECT_TRUE(Logged("Not found reward type. type : 77, reward param1 : 5"));
  // Param1 is 2, yet the item is row 5, the one of type Equipment, so Param1 isn't taken as an
  // item id here.
  EXPECT_EQ(5, RewardExtension::GetDataItem(rewards[4])->Master->id);
}

TEST_F(RewardsTest, AreShownByWhatTheyGive) {
  _rows.Add<RevenantMaster>({.id = 70, .NameKey = "Hermit", .Icon = "Icon_Hermit"});
  _rows.Add<CosmeticMaster>({.Id = 90, .Type = "ProfileFrame", .SpriteAtlas = "Frames"});
  struct {
    RewardMaster row;
    E_ItemType type;
    const char *name, *atlas;
  } cases[] = {
      {{.Id = 1, .AssetId = 70, .RewardType = "Revenant"}, E_ItemType::None, "Hermit", "Atlas_IconEquipped"},
      {{.Id = 2, .AssetId = 3, .RewardType = "Item"}, E_ItemType::MemoryPiece, "Piece", "Atlas_IconBasics"},
      {{.Id = 3, .AssetId = 90, .RewardType = "Cosmetic"}, E_ItemType::ProfileFrame, "", "Frames"},
      {{.Id = 4, .AssetId = 1, .RewardType = "Goods", .param1 = "Coin"},
       E_ItemType::Coin,
       "Coins",
       "Atlas_IconBasics"},
  };
  for (auto& c : cases) {
    _rows.Add<RewardMaster>(c.row);
    DataReward shown(c.row.Id);
    EXPECT_EQ(c.type, shown.Type) << c.row.RewardType;
    EXPECT_EQ(c.name, shown.Name);
    EXPECT_EQ(c.atlas, shown.SpriteAtlas);
  }
  // Reward 2 points at item 3, whose LocationKey has two parts; they are joined with a space.
  EXPECT_EQ("Shop Event", DataReward(2).Location);
  EXPECT_EQ(nullptr, DataReward(99).Master);
  EXPECT_TRUE(Logged("Reward ID not found : 99"));
}

TEST_F(RewardsTest, TheConfigurationHoldsRecordsAndLists) {
  _rows.Add<GlobalConfigMaster>(
      {.Key = "AdventureConfig",
       .ValueString = R"({"QuicklyPickup":{"GainRewardMultiful":120},"MaxTime":1440})"});
  _rows.Add<GlobalConfigMaster>(
      {.Key = "InventoryConfig", .ValueString = R"([{"InventoryType":"Revenant","IncreaseCost":50}])"});
  // The row's key is the name of the record type, also when the value is a list of such records.
  EXPECT_EQ(120, GlobalConfigMaster::GetDataAtJson<AdventureConfig>()->QuicklyPickup.GainRewardMultiful);
  EXPECT_EQ(50, GlobalConfigMaster::GetDataAtJson<std::vector<InventoryConfig>>()->at(0).IncreaseCost);
  // No row has this key: the result is empty rather than a default record.
  EXPECT_FALSE(GlobalConfigMaster::GetDataAtJson<BingoConfig>());
}

TEST_F(RewardsTest, AnUnreadableAttachmentLeavesTheOthers) {
  _rows.Add<ItemMaster>({.id = 9, .ItemType = "NoSuchType"});
  // The first item has an unknown type word, the second a list where a number belongs. Both still
  // take a place in the list, so the goods stay third.
  auto rewards =
      MainRewardExtension::ToRewardBase(MailPacket{.AttachedItems = R"([{"RewardType": "Item", "Param1": 9},
      {"Param1": []}, {"RewardType": "Goods", "Param1": 1, "Param2": 50}])"});
  ASSERT_THAT(rewards, SizeIs(3));
  EXPECT_EQ(Get<RewardGoods>(rewards[2])->Data->Value, 50);
}

TEST_F(RewardsTest, APromisedRewardIsALineOfAList) {
  _rows.Add<RewardMaster>({.Id = 1, .AssetId = 1, .RewardType = "Goods", .param2 = 30});
  _rows.Add<RewardMaster>({.Id = 2, .AssetId = 77, .RewardType = "Equipment", .param2 = 1});
  DataReward coins(1);
  // Copied out, as the list it comes from is gone after this line.
  auto line = coins.GetLinkedRewardSelf().at(0);
  EXPECT_EQ(std::tuple(line.Type, line.Id, line.Count), std::tuple(E_ItemType::Coin, 1, 30));
  coins.LinkedRewards = {RewardMaster::Get(2)};
  // The type follows from the row's reward type: no item row has id 77.
  EXPECT_EQ(coins.GetLinkedRewards().at(0).Type, E_ItemType::Equip);
}

}  // namespace
}  // namespace Korvane

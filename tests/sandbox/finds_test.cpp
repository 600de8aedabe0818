#include "sample_content.h"

#include <set>

#include "data/enums/server_enums.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/reward_masters.h"
#include "master/summon_masters.h"

// Whether the sample content has a use for all that a player finds, and a way to all that he is asked for.
namespace Korvane {
namespace {

using SampleFindsTest = SampleContentTest;

std::set<int> RewardsOf(RewardType type) {
  std::set<int> ids;
  for (auto& row : RewardMaster::GetList())
    if (row->RewardType == EnumName(type)) ids.insert(row->AssetId);
  return ids;
}

template <class Master>
void AddCosts(std::set<int>& ids) {
  for (auto& row : Master::GetList())
    if (row->RewardType == EnumName(RewardType::Item)) ids.insert(std::stoi(row->Param1));
}

template <class Master, auto Column>
void AddColumn(std::set<int>& ids) {
  for (auto& row : Master::GetList()) ids.insert((*row).*Column);
}

std::set<int> WhatIsAskedFor() {
  std::set<int> ids;
  AddCosts<RevenantLevelTableMaster>(ids);
  AddCosts<RevenantLiberationMaster>(ids);
  AddCosts<EquipLevelMaster>(ids);
  AddColumn<ConsumableApplyMaster, &ConsumableApplyMaster::Id>(ids);
  AddColumn<GachaMasterRev, &GachaMasterRev::RequiredItemID>(ids);
  AddColumn<SpinMaster, &SpinMaster::ItemID>(ids);
  AddColumn<BingoMaster, &BingoMaster::ItemID>(ids);
  AddColumn<MarbleMaster, &MarbleMaster::ItemID>(ids);
  AddColumn<EventCollectMaster, &EventCollectMaster::CollectItemID>(ids);
  return ids;
}

TEST_F(SampleFindsTest, EveryItemCanBeFoundAndUsed) {
  auto found = RewardsOf(RewardType::Item), askedFor = WhatIsAskedFor();
  for (auto& item : ItemMaster::GetList()) {
    auto type = TryParseEnum<ItemType>(item->ItemType);
    if (!type) continue;  // a currency
    SCOPED_TRACE(item->Name);
    EXPECT_TRUE(found.contains(item->id));
    EXPECT_TRUE(askedFor.contains(item->id) || type == ItemType::EquipOptionTicket);
  }
}

TEST_F(SampleFindsTest, EveryPieceOfEquipmentCanBeFound) {
  std::set<int> found;
  for (int id : RewardsOf(RewardType::Equipment)) found.insert(EquipMaster::Get(id)->GroupKey);
  for (auto& piece : EquipMaster::GetList()) {
    bool isPlain = piece->Rarity == EnumName(Rarity::N);  // what heroes have at first
    EXPECT_TRUE(isPlain || found.contains(piece->GroupKey)) << piece->Name;
  }
}

TEST_F(SampleFindsTest, EveryPictureAndFrameCanBeWon) {
  constexpr std::array fromTheStart = {1, 101};
  auto won = RewardsOf(RewardType::Cosmetic);
  for (auto& cosmetic : CosmeticMaster::GetList())
    EXPECT_TRUE(won.contains(cosmetic->Id) || std::ranges::count(fromTheStart, cosmetic->Id))
        << cosmetic->Name;
}

}  // namespace
}  // namespace Korvane

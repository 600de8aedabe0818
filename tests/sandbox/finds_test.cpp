/*
 * Gathers ids from the master tables into sets and looks up each item, piece and cosmetic there.
 * The helpers add to a set that the caller hands over, so several tables can answer one question
 * together. Other tests add up levels or costs and compare the sums with what a second table
 * allows or returns. The tables are only read here, so no test changes what another one sees.
 */
#include "sample_content.h"

#include <map>
#include <set>

#include "data/enums/server_enums.h"
#include "master/equip_masters.h"
#include "master/event_masters.h"
#include "master/hero_masters.h"
#include "master/mission_masters.h"
#include "master/reward_masters.h"
#include "master/skill_masters.h"
#include "master/summon_masters.h"
#include "master/text_masters.h"
#include "master/world_masters.h"

// Whether the sample content has a use for all that a player finds, and a way to all that he is asked for.
namespace Korvane {
namespace {

using SampleFindsTest = SampleContentTest;

// An AssetId means something only together with its RewardType: an item's id in one row, a piece
// of equipment's in another. So the type is compared before the id goes in.
std::set<int> RewardsOf(RewardType type) {
  std::set<int> ids;
  for (auto& row : RewardMaster::GetList())
    if (row->RewardType == EnumName(type)) ids.insert(row->AssetId);
  return ids;
}

// Param1 is text and holds an item's id only in rows of the Item type. The type is checked first,
// since std::stoi throws on text that doesn't begin with a number.
template <class Master>
void AddCosts(std::set<int>& ids) {
  for (auto& row : Master::GetList())
    if (row->RewardType == EnumName(RewardType::Item)) ids.insert(std::stoi(row->Param1));
}

// Column is a pointer to the member that holds the id, so one function serves tables whose columns
// have different names.
template <class Master, auto Column>
void AddColumn(std::set<int>& ids) {
  for (auto& row : Master::GetList()) ids.insert((*row).*Column);
}

// A table that newly uses items must be added here, or the items that only it asks for fail as
// useless.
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
    // An EquipOptionTicket counts as used by its type alone, whether or not a table asks for its
    // id.
    EXPECT_TRUE(askedFor.contains(item->id) || type == ItemType::EquipOptionTicket);
  }
}

TEST_F(SampleFindsTest, WhatSaysThatBattlesGiveItIsGivenThere) {
  // Pairs of world type and id, since an item must be given in the very kind of battle that its
  // text names. One that names both battle and storehouse needs a pair for each.
  std::set<std::pair<std::string, int>> given;
  for (auto& world : WorldMaster::GetList())
    for (auto& reward : RewardMaster::Where<&RewardMaster::GroupKey>(world->DisplayItemIds))
      given.emplace(world->WorldType, reward->AssetId);
  for (auto& item : ItemMaster::GetList())
    for (auto& [place, worlds] : {std::pair("ITEM_FROM_BATTLE", "Gloomrift"),
                                  {"ITEM_FROM_STOREHOUSE", "Storehouse"},
                                  {"ITEM_FROM_ZEDIZEV", "Zedizev"}})
      if (item->LocationKey.find(place) != std::string::npos)
        EXPECT_TRUE(given.contains({worlds, item->id})) << item->Name << " in " << worlds;
}

// Works for any master whose rows have a RewardGroupKey; the key leads to all rewards of that
// group, of which only items count.
template <class Master>
void AddRewardsOf(std::set<int>& ids) {
  for (auto& mission : Master::GetList())
    for (auto& reward : RewardMaster::Where<&RewardMaster::GroupKey>(mission->RewardGroupKey))
      if (reward->RewardType == EnumName(RewardType::Item)) ids.insert(reward->AssetId);
}

TEST_F(SampleFindsTest, WhatSaysThatMissionsGiveItIsGivenForOne) {
  std::set<int> given;
  AddRewardsOf<MissionMaster>(given);
  AddRewardsOf<MissionClearStackRewardMaster>(given);
  AddRewardsOf<GuideMissionMaster>(given);
  AddRewardsOf<AchievementMaster>(given);
  for (auto& item : ItemMaster::GetList())
    if (TryParseEnum<ItemType>(item->ItemType) &&
        item->LocationKey.find("ITEM_FROM_MISSION") != std::string::npos)
      EXPECT_TRUE(given.contains(item->id)) << item->Name;
}

TEST_F(SampleFindsTest, EveryPieceOfEquipmentCanBeFound) {
  // Holds group keys, not ids: a reward names one piece, and with it all that share its GroupKey
  // count as found.
  std::set<int> found;
  for (int id : RewardsOf(RewardType::Equipment)) found.insert(EquipMaster::Get(id)->GroupKey);
  for (auto& piece : EquipMaster::GetList()) {
    bool isPlain = piece->Rarity == EnumName(Rarity::N);  // what heroes have at first
    EXPECT_TRUE(isPlain || found.contains(piece->GroupKey)) << piece->Name;
  }
}

TEST_F(SampleFindsTest, AHeroWhoIsUsedUpPaysBackWhatHisLevelsCost) {
  for (auto& hero : RevenantMaster::GetList())
    for (int level = 2; level <= hero->MaxLevel; ++level) {
      // A row's cost leads from its Level to the next one, so a hero at level 3 has paid rows 1
      // and 2, but not row 3. The refund is looked up by level alone, so heroes of all groups must
      // have spent the same by then. The maps must agree in their keys, too: a refund of something
      // never spent fails.
      std::map<std::string, int> spent, paidBack;
      for (auto& cost : RevenantLevelTableMaster::Where<&RevenantLevelTableMaster::GroupKey>(hero->GroupKey))
        if (cost->Level < level) spent[cost->Param1] += cost->Param2;
      for (auto& row : RevenantEvoultionRefundMaster::Where<&RevenantEvoultionRefundMaster::Level>(level))
        paidBack[row->Param1] += row->Param2;
      EXPECT_EQ(paidBack, spent) << hero->Name << " at " << level;
    }
}

// A step is one more ability of the same kind.
TEST_F(SampleFindsTest, EveryStepOfAPassiveSkillCounts) {
  // Three rows with one skill in the same ability group make 3, so the skill's MaxLevel must be at
  // least 3. The same skill in another group is counted apart.
  std::map<std::pair<int, std::string>, int> levels;
  for (auto& ability : RevenantAbilityMaster::GetList())
    if (ability->SkillType == "HeroSkill") ++levels[{ability->AbilityGroupKey, ability->SkillId}];
  for (auto& [skill, level] : levels)
    EXPECT_GE(HeroSkillMaster::Get(skill.second)->MaxLevel, level) << skill.second;
}

// The same rune may come to each piece that a hero wears.
TEST_F(SampleFindsTest, EveryCopyOfARuneCounts) {
  std::set<int> ownRunes;  // of certain pieces, which never come to others
  for (auto& piece : EquipMaster::GetList())
    ownRunes.insert({piece->EquipSkillMain1, piece->EquipSkillMain2, piece->EquipSkillMain3});
  // One copy for each slot is the most that a hero can wear. A new EquipSlotType therefore raises
  // the MaxLevel that every common rune's skill needs.
  int places = 0;
  for (auto slot : EnumValues<EquipSlotType>()) places += slot != EquipSlotType::None;
  for (auto& rune : EquipSkillMaster::GetList())
    if (rune->SkillType == "HeroSkill" && !ownRunes.contains(rune->id))
      EXPECT_GE(HeroSkillMaster::Get(rune->SkillId)->MaxLevel, places) << rune->Name;
}

// Others can wear the piece, too.
TEST_F(SampleFindsTest, ARuneThatHelpsOneHeroNamesHim) {
  for (auto& rune : EquipSkillMaster::GetList()) {
    // ApplyHero1 is a hero's GroupKey, not his id, and 0 names nobody. The hero's Name must stand
    // in the English text just as it is written in his row.
    if (rune->ApplyHero1 == 0) continue;
    std::string text = LocalizeMaster::Get(rune->DescKey)->Eng;
    std::string hero = RevenantMaster::GetByGroupKey(rune->ApplyHero1, 1)->Name;
    EXPECT_THAT(text, testing::HasSubstr(hero)) << rune->Name;
  }
}

TEST_F(SampleFindsTest, EveryPictureAndFrameCanBeWon) {
  // These ids pass without any reward that gives them.
  constexpr std::array fromTheStart = {1, 101};
  auto won = RewardsOf(RewardType::Cosmetic);
  for (auto& cosmetic : CosmeticMaster::GetList())
    EXPECT_TRUE(won.contains(cosmetic->Id) || std::ranges::count(fromTheStart, cosmetic->Id))
        << cosmetic->Name;
}

}  // namespace
}  // namespace Korvane

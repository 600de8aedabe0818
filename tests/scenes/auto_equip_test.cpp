/*
 * Checks which spare pieces the automatic choice puts on a hero, by battle power and by rarity,
 * and when the screen may mark either as useful. The constructor fills the master tables with one
 * hero and a few pieces. For then builds a hero with worn, spare and other heroes' pieces, and
 * IdsOf turns the proposed changes into slots and ids that can be compared.
 */
#include "scenes/heroes/auto_equip.h"

#include <gmock/gmock.h>

#include "master/config_masters.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

// A piece's battle power grows with its attack.
enum Piece {
  PlainSword = 100000,
  // The names serve as equipment ids too. They count up from here, so Ring1 is 3 and Ring4 is 6.
  Sword = 1,
  Staff,
  Ring1,
  Ring2,
  Ring3,
  Ring4,
  RareHat,
  StrongHat,
  RareHatGrade2
};

class AutoEquipTest : public testing::Test {
 protected:
  using Worn = std::map<E_EquipSlot, Piece>;
  using Chosen = std::vector<std::pair<EquipSlotType, int>>;

  AutoEquipTest() {
    rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
    rows.Add<RevenantMaster>(
        {.id = 1, .Rarity = "SR", .WeaponType = "Sword", .MaxLevel = 9, .TagSkill = "Dash"});
    // With a factor of 1, attack alone sets the pieces apart in battle power.
    rows.Add<GlobalConfigMaster>({.id = 1, .Key = "AttackBattlePowerCalcuValue", .ValueFloat = 1});
    Add(PlainSword, "Weapon", 1);
    Add(Sword, "Weapon", 10);
    // Far stronger than the sword but of a kind this hero can't wear, so a choice by power alone
    // would be caught.
    Add(Staff, "Weapon", 90);
    for (auto [id, kind] : {std::pair(PlainSword, "Sword"), {Sword, "Sword"}, {Staff, "Staff"}})
      rows.Add<EquipWeaponMaster>({.id = id, .WeaponType = kind, .AnimationType = "Common"});
    // Attack follows from the id, 30 for Ring1 up to 60 for Ring4, so the order in the enum is
    // also the order of strength.
    for (auto ring : {Ring1, Ring2, Ring3, Ring4}) Add(ring, "Ring", ring * 10);
    Add(RareHat, "Hat", 10, "SR");
    Add(RareHatGrade2, "Hat", 10, "SR", 2);
    // Common but with 9000 attack against 10, so that power and rarity call for different hats.
    Add(StrongHat, "Hat", 9000);
  }
  void Add(int id, const char* type, int attack, const char* rarity = "R", int grade = 1) {
    rows.Add<EquipMaster>({.id = id,
                           .GroupKey = id,
                           .Rarity = rarity,
                           .Grade = grade,
                           .EquipType = type,
                           .MaxLevel = 9,
                           .AttackMin = attack,
                           .AttackMax = attack});
  }
  static AutoEquip For(const Worn& worn, const std::vector<Piece>& spare,
                       const std::vector<Piece>& ofOthers = {}) {
    // One place for each slot, reached by the value of E_EquipSlot; those not worn stay null.
    HeroScreens::Pieces held, slots(7);
    // Uids count up from 1 in the order of holding. The wearer is 1 for the hero under test, 0 for
    // nobody and 2 for another hero.
    auto hold = [&](Piece id, int64_t wearer) {
      return held.emplace_back(std::make_shared<UserEquipModel>(
          UserEquipEntity{.Uid = std::ssize(held) + 1, .EquipId = id, .RevenantIdx = wearer, .Level = 1}));
    };
    // A worn piece is shared between the slots and the pieces held, so the choice meets it in
    // both.
    for (auto [slot, id] : worn) slots[static_cast<size_t>(slot)] = hold(id, 1);
    for (auto id : spare) hold(id, 0);
    for (auto id : ofOthers) hold(id, 2);
    UserCharacterEntity hero{.Uid = 1, .RevenantId = 1, .Level = 1};
    return {std::make_shared<UserCharacterModel>(hero, slots, nullptr), held};
  }
  // Keeps the order of the changes, so a test that expects two must name the left ring before the
  // right.
  static Chosen IdsOf(const AutoEquip::Changes& changes) {
    Chosen ids;
    for (auto& [slot, piece] : changes) ids.emplace_back(slot, piece->EquipId);
    return ids;
  }

  MasterRows rows;
};

TEST_F(AutoEquipTest, TakesTheStrongestThatTheHeroCanWear) {
  constexpr auto left = E_EquipSlot::RingLeft, right = E_EquipSlot::RingRight;
  using enum EquipSlotType;
  struct Case {
    const char* name;
    Worn worn;
    std::vector<Piece> spare;
    Chosen chosen;
  };
  for (auto& [name, worn, spare, chosen] : std::vector<Case>{
           {"a weapon of its own kind", {}, {Staff, Sword}, {{Weapon, Sword}}},
           {"an equal piece stays", {{E_EquipSlot::Weapon, Sword}}, {Sword}, {}},
           {"one ring goes left", {}, {Ring1}, {{RingLeft, Ring1}}},
           {"or to the free hand", {{left, Ring4}}, {Ring1}, {{RingRight, Ring1}}},
           {"the weaker ring goes", {{left, Ring4}, {right, Ring1}}, {Ring2, Ring3}, {{RingRight, Ring3}}},
           {"the stronger one stays", {{left, Ring3}, {right, Ring1}}, {Ring2, Ring4}, {{RingRight, Ring4}}},
           {"both go",
            {{left, Ring2}, {right, Ring1}},
            {Ring3, Ring4},
            {{RingLeft, Ring4}, {RingRight, Ring3}}},
       })
    EXPECT_EQ(IdsOf(For(worn, spare).GetAutoEquipItemByBattlePower()), chosen) << name;
  // The only sword is on another hero, and it isn't taken from him even though this one has none.
  EXPECT_THAT(For({}, {}, {Sword}).GetAutoEquipItemByBattlePower(), testing::IsEmpty());
}

TEST_F(AutoEquipTest, MarksAMeasureOnlyWhereItWouldChangeSomething) {
  auto rarer = For({{E_EquipSlot::Hat, StrongHat}}, {RareHat, RareHatGrade2});
  // Both spare hats are SR, and the higher grade decides between them.
  EXPECT_EQ(IdsOf(rarer.GetAutoEquipItemByRarity()), (Chosen{{EquipSlotType::Hat, RareHatGrade2}}));
  EXPECT_TRUE(rarer.IsAvailableAutoEquip().ByRarity);
  // Either rare hat would lower the battle power, so this measure has nothing to offer.
  EXPECT_FALSE(rarer.IsAvailableAutoEquip().ByBattlePower);

  auto stronger = For({{E_EquipSlot::Hat, RareHat}}, {StrongHat, RareHatGrade2}).IsAvailableAutoEquip();
  EXPECT_TRUE(stronger.ByBattlePower);
  // The worn hat is SR already, and a higher grade of the same rarity doesn't count as a change.
  EXPECT_FALSE(stronger.ByRarity);
}

}  // namespace
}  // namespace Korvane

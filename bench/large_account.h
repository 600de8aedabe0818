/*
 * Generates an account of adjustable size from formulas over running numbers, so that every run
 * gets the same data. Account first has AddTables write the master rows, then builds pieces and
 * heroes that refer to them by id, links the two in both directions and hands them to the
 * repository. That repository is one instance for the whole process, so two accounts must not live
 * at the same time.
 */
#pragma once

#include "../tests/support/master_rows.h"
#include "master/config_masters.h"
#include "userdata/heroes/user_character_use_case.h"

// A large account: 500 heroes who wear seven pieces each where there are enough, and 2,000 pieces. One hero
// in five helps all others. Half of both are of a rarity that is fused automatically.
namespace Korvane::Large {

constexpr int Heroes = 500, Pieces = 2000, HeroRows = 150, EquipRows = 300;

inline void AddTables(MasterRows& rows) {
  rows.Add<HeroTagSkillMaster>({.Key = "Dash"});
  for (int id = 1; id <= HeroRows; ++id) {
    rows.Add<RevenantMaster>({.id = id,
                              .GroupKey = id,
                              .Rarity = id % 2 == 0 ? "R" : "SR",
                              .Grade = 1,
                              .WeaponType = "Sword",
                              .Name = "Hero",
                              .ElementType = id % 3 == 0 ? "Fire" : "Water",
                              .MaxLevel = 100,
                              .TagSkill = "Dash",
                              .HpMin = 100,
                              .HpMax = 5000,
                              .AttackMin = 10,
                              .AttackMax = 500,
                              .AbilityGroupKey = id});
    // The evolutions form a ring, so each leads to a hero that exists: 1 becomes 2, and 150
    // becomes 150 % 150 + 1 = 1.
    rows.Add<RevenantEvolutionMaster>({.id = id,
                                       .RevenantId = id,
                                       .MaterialGroup = id,
                                       .MaterialCount = 2,
                                       .EvolutionId = id % HeroRows + 1});
    // Two materials for each group, with ids that don't collide: group 3 gets 6 and 7, group 4
    // gets 8 and 9. Every fourth group names its own hero, the others have -1 there.
    for (int i = 0; i < 2; ++i)
      rows.Add<RevenantEvoultionMaterialMaster>({.id = id * 2 + i,
                                                 .MaterialGroup = id,
                                                 .RevenantId = id % 4 == 0 ? id : -1,
                                                 .ElementType = "None",
                                                 .Rarity = id % 2 == 0 ? "R" : "SR",
                                                 .Grade = 1});
    // The three abilities use Status0 to Status2, which must match the SkillId of the status rows
    // below. Times ten leaves room for i: hero 12 has 120 to 122.
    for (int i = 0; i < 3; ++i)
      rows.Add<RevenantAbilityMaster>({.id = id * 10 + i,
                                       .AbilityGroupKey = id,
                                       .ApplyType = i == 0 && id % 5 == 0 ? "All" : "Self",
                                       .SkillType = "Status",
                                       .SkillId = "Status" + std::to_string(i)});
  }
  for (int i = 0; i < 3; ++i)
    for (auto apply : {"Default", "Percent"})
      rows.Add<StatusSkillMaster>({.id = i * 2 + (*apply == 'P'),
                                   .SkillId = "Status" + std::to_string(i),
                                   .SkillType = "AttackStatus",
                                   .Apply = apply,
                                   .SkillValue = 10});
  for (int id = 1; id <= 20; ++id)
    rows.Add<EquipSkillMaster>({.id = id, .SkillType = "Status", .SkillId = "Status1", .Grade = 3});
  const char* types[] = {"Weapon", "Armor", "Hat", "Necklace", "Ring", "Ring", "Pet"};
  for (int id = 1; id <= EquipRows; ++id) {
    // Ids 70 apart share group, type and rarity, as 70 is divisible by 7 and by 2, and each is a
    // grade higher: 5, 75, 145, 215 and 285 are group 5 in grades 1 to 5.
    rows.Add<EquipMaster>({.id = id,
                           .GroupKey = id % 70,
                           .Rarity = id % 2 == 0 ? "R" : "SR",
                           .Grade = id / 70 + 1,
                           .EquipType = types[id % 7],
                           .MaxLevel = 50,
                           .HpMin = 10,
                           .HpMax = 100,
                           .EquipSkillMain1 = 1});
    // Follows the order of the types above: remainder 0 is a weapon and 6 a pet, and each needs a
    // second row under the same id.
    if (id % 7 == 0)
      rows.Add<EquipWeaponMaster>({.id = id, .WeaponType = "Sword", .AnimationType = "Common"});
    if (id % 7 == 6) rows.Add<PetMaster>({.id = id});
  }
  // Lies outside 1 to EquipRows, so none of the account's pieces refers to it.
  rows.Add<EquipMaster>({.id = 100000, .EquipType = "Weapon"});
  rows.Add<EquipWeaponMaster>({.id = 100000, .WeaponType = "Sword", .AnimationType = "Common"});
}

struct Account {
  // `times` as large.
  explicit Account(int times = 1) {
    AddTables(rows);
    std::vector<UserEquipEntity> pieces;
    std::vector<UserCharacterEntity> heroes;
    // Both options stay within the 20 equipment skills above, and the level stays below the
    // maximum of 50.
    for (int i = 0; i < times * Pieces; ++i)
      pieces.push_back({.Uid = i + 1,
                        .EquipId = i % EquipRows + 1,
                        .Level = i % 50,
                        .Options = {{.OptionID = i % 20 + 1}, {.OptionID = i % 7 + 1}}});
    for (int i = 0; i < times * Heroes; ++i) {
      heroes.push_back({.Uid = i + 1, .RevenantId = i % HeroRows + 1, .Level = i % 100});
      // The second condition stops when the pieces run out. With 2,000 of them, 285 heroes wear
      // seven, the next one wears the last five and the other 214 nothing.
      for (int slot = 0; slot < 7 && i * 7 + slot < times * Pieces; ++slot) {
        heroes.back().Equips.push_back(i * 7 + slot + 1);
        // A piece's Uid is its index plus one. Hero and piece name each other, so both sides must
        // change together, and the pieces can be handed over only after this loop.
        pieces[static_cast<size_t>(i * 7 + slot)].RevenantIdx = i + 1;
      }
    }
    data.Equip.Set(std::move(pieces));
    data.Character.Set(std::move(heroes));
  }
  // Runs before the members are destroyed, so the repository is reset while the tables still
  // exist.
  ~Account() { RepositoryMain::Reset(); }

  MasterRows rows;
  RepositoryMain& data = RepositoryMain::Instance();
};

}  // namespace Korvane::Large

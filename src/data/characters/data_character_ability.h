#pragma once

#include "data/skills/data_status_skill.h"
#include "master/equip_masters.h"
#include "master/hero_masters.h"

namespace Korvane {

using StatusSkillList = std::vector<Shared<DataStatusSkill>>;

// A passive effect that a hero has of its own or by a piece of equipment.
class DataCharacterAbility {
 public:
  explicit DataCharacterAbility(Row<EquipSkillMaster> master);
  explicit DataCharacterAbility(Row<RevenantAbilityMaster> master);

  // Equipment may help some heroes only: it learns whose hands it is in.
  void ApplyHero(int heroGroupId);

  // The ability's share of a hero's battle power.
  float GetBattlePower(int hp, int atk) const;
  // Its share of the battle power of a piece of equipment that has it as an option.
  float GetGradeBattlePower() const;

  // What it does to stats, the flat skills first; nothing for another kind of ability.
  const StatusSkillList& StatusSkills() const {
    if (!_statusSkills) _statusSkills = ReadStatusSkills();
    return *_statusSkills;
  }

  std::string Name() const;
  std::string Desc() const;

  int Id = 0;                     // of a hero's own ability
  const NullableString& SkillId;  // of the effect, in the tables that its type names
  const NullableString& Icon;
  const NullableString& NameKey;
  const NullableString& DescKey;
  const NullableString& DescPoint;
  E_AbilitySkillType SkillType{};
  E_AbilityApplyType ApplyType{};
  E_BattlePowerType BattlePowerType{};
  float BattlePowerValue;
  float BattlePowerCalcuValue;
  int Grade = 0;                   // of an equipment skill
  std::vector<int> ApplyHeroList;  // the groups of heroes it helps; empty for all
  bool IsActive = true;

 private:
  std::shared_ptr<const StatusSkillList> ReadStatusSkills() const;

  std::shared_ptr<const void> _row;  // keeps the texts
  // Once asked for. Thousands of pieces of equipment have the same few.
  mutable std::shared_ptr<const StatusSkillList> _statusSkills;
};

using AbilityList = std::vector<Shared<DataCharacterAbility>>;

}  // namespace Korvane

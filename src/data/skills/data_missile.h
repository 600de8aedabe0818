#pragma once

#include "data/enums/common_enums.h"
#include "data/skills/data_missile_skill.h"

namespace Korvane {

// One missile as its row describes it, with the marks of whoever shoots it. What isn't here is read from
// Master, where a switch is on only when it holds 1.
class DataMissile {
 public:
  NESTED_ENUM(E_AttackType, Normal, TagSkill, ChargeSkill);
  NESTED_ENUM(E_RangeType, Long, Close);

  explicit DataMissile(Row<MissileMaster> master);

  // In hundredths of a unit a second, drawn anew at each call.
  int SpeedStart() const;
  // The share of the shooter's attack that a hit has.
  float SkillRate() const;
  int Knockback() const;
  void SetKnockback(int knockback);
  bool IsCloseRangeSwordAttack() const { return RangeType == E_RangeType::Close && !IsOutsideRange; }
  // The shooter's element counts for the hit, unless that is neutral.
  bool ApplyCharacterElementType() const { return Master->ApplyCharacterElementType == 1; }
  std::string GetPrefabPath() const { return "Effect/" + Prefab; }

  Row<MissileMaster> Master;
  std::string Prefab;
  E_MissileLogicType MissileType{};
  E_MissileSpawnPosition SpawnPositionType{};
  E_ElementType ElementType{};

  E_AttackType AttackType{};
  E_RangeType RangeType{};
  bool IsOutsideRange = false;
  E_WeaponType WeaponType{};

  // What it shoots while it flies: from its row, or from a skill of whoever shoots it.
  std::string MoveMissileScript;
  float MoveMissileStartDelay = 0;  // in seconds, as the next
  float MoveMissileRepeatTime = 0;
  int MoveMissileLimitCount = 0;  // 0 for any number

  MissileSkills SelfMissileSkills;
  // One list for all missiles of its owner, who may empty it; null without one.
  std::shared_ptr<MissileSkills> DataMissileSkillsFromExternal;
  std::vector<Shared<DataMonsterDamageBonus>> DamageBonusListFromExternal;

 private:
  int _knockback = 0;
};

}  // namespace Korvane

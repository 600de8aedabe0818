#pragma once

#include "data/skills/data_monster_damage_bonus.h"
#include "data/skills/data_time_effect.h"
#include "master/missile_masters.h"

namespace Korvane {

// What changes a missile's flight or its hit. A copy shares the effect and the bonus.
class DataMissileSkill {
 public:
  DataMissileSkill(Row<MissilePropertyMaster> master, int level);

  Shared<DataMissileSkill> Copy() const { return std::make_shared<DataMissileSkill>(*this); }
  // Adds a skill of the same type to this one; false for types that stand side by side instead.
  bool Merge(const DataMissileSkill& data);
  // Takes over the level of `data`; false where it was the same.
  bool Update(const DataMissileSkill& data) { return std::exchange(Level, data.Level) != data.Level; }
  // How many generations of child missiles inherit it.
  void ForceSetLimitInheritCount(int count) { LimitInheritCount = count; }

  Row<MissilePropertyMaster> Master;
  int Level;
  E_MissileSkillType SkillType{};
  E_MissileAttachPos AttachPos{};
  Shared<DataTimeEffect> TimeEffect;                  // put on the target, or null
  Shared<DataMonsterDamageBonus> MonsterDamageBonus;  // or null
  int LimitInheritCount;
  int SkillValue;
  int Param1, Param2, Param3, Param4, Param5, Param6;
};

using MissileSkills = std::vector<Shared<DataMissileSkill>>;

// All rows of one skill.
struct DataMissileSkillGroup {
  DataMissileSkillGroup(std::string_view key, int level);

  MissileSkills Skills;
};

}  // namespace Korvane

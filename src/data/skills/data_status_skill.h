#pragma once

#include "data/enums/game_enums.h"
#include "master/skill_masters.h"

namespace Korvane {

// One row of a status skill at a level: it raises one stat of a hero.
class DataStatusSkill {
 public:
  // Per mille of a base value, or as it stands.
  NESTED_ENUM(ApplyType, Percent, Default);

  DataStatusSkill(Row<StatusSkillMaster> master, int level);

  bool IsFlat() const { return _applyType == ApplyType::Default; }
  int SkillValue() const { return Master->SkillValue * Level; }
  int SkillValue2() const { return Master->SkillValue2 * Level; }
  // What the two skill values add to a stat of `baseValue`.
  int GetSkillValue(int baseValue) const { return Apply(SkillValue(), baseValue); }
  int GetSkillValue2(int baseValue) const { return Apply(SkillValue2(), baseValue); }
  // For stats that are fractions: a flat skill value counts in thousandths.
  float GetSkillValueFloat(float baseValue) const { return ApplyFloat(SkillValue(), baseValue); }
  float GetSkillValue2Float(float baseValue) const { return ApplyFloat(SkillValue2(), baseValue); }
  // The skill value read as milliseconds, in seconds.
  float GetSkillValueTime() const;

  Row<StatusSkillMaster> Master;
  E_StatusSkillType SkillType{};
  int Level;

 private:
  int Apply(int value, int baseValue) const;
  float ApplyFloat(int value, float baseValue) const;

  ApplyType _applyType = ApplyType::Default;
};

}  // namespace Korvane

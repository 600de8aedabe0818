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
  // What they come to on a base value.
  int GetSkillValue(int baseValue) const { return Apply(SkillValue(), baseValue); }
  int GetSkillValue2(int baseValue) const { return Apply(SkillValue2(), baseValue); }
  // The same for values that are kept in thousandths.
  float GetSkillValueFloat(float baseValue) const;

  Row<StatusSkillMaster> Master;
  E_StatusSkillType SkillType{};
  int Level;

 private:
  int Apply(int value, int baseValue) const;

  ApplyType _applyType = ApplyType::Default;
};

}  // namespace Korvane

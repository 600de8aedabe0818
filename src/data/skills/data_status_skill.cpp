/*
 * Turns a skill's value into the amount it adds: as it stands if flat, else as a share of the
 * base.
 */
#include "data/skills/data_status_skill.h"

#include "data/characters/units.h"

namespace Korvane {

DataStatusSkill::DataStatusSkill(Row<StatusSkillMaster> master, int level)
    : Master(std::move(master)), Level(level) {
  ReadEnum(Master->SkillType, SkillType);
  ReadEnum(Master->Apply, _applyType);
}

float DataStatusSkill::GetSkillValueTime() const { return ConvertIntToRate(SkillValue()); }

float DataStatusSkill::ApplyFloat(int value, float baseValue) const {
  float rate = ConvertIntToRate(value);
  // A flat 250 gives 0.25 whatever the base.
  return IsFlat() ? rate : rate * baseValue;
}

int DataStatusSkill::Apply(int value, int baseValue) const {
  if (IsFlat()) return value;
  // 50 per mille of 1010 is 50.5 and gives 51.
  return MathfExt::RoundUpToInt(ConvertIntToRate(value) * static_cast<float>(baseValue));
}

}  // namespace Korvane

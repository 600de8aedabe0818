#include "data/skills/data_status_skill.h"

#include "data/characters/units.h"

namespace Korvane {

DataStatusSkill::DataStatusSkill(Row<StatusSkillMaster> master, int level)
    : Master(std::move(master)), Level(level) {
  ReadEnum(Master->SkillType, SkillType);
  ReadEnum(Master->Apply, _applyType);
}

float DataStatusSkill::GetSkillValueFloat(float baseValue) const {
  float value = ConvertIntToRate(SkillValue());
  return IsFlat() ? value : value * baseValue;
}

int DataStatusSkill::Apply(int value, int baseValue) const {
  if (IsFlat()) return value;
  return MathfExt::RoundUpToInt(ConvertIntToRate(value) * static_cast<float>(baseValue));
}

}  // namespace Korvane

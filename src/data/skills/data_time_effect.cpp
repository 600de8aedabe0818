/*
 * Reads the enum columns of an effect's row into fields, and compares effects either by type and
 * parameter or by skill id.
 */
#include "data/skills/data_time_effect.h"

namespace Korvane {

DataTimeEffect::DataTimeEffect(Row<TimeEffectMaster> master, int level)
    : Master(std::move(master)), Level(level) {
  ReadEnum(Master->SkillType, EffectType);
  ReadEnum(Master->AttachPosition, AttachPosition);
  ReadEnum(Master->SkillCategory, Category);
  ReadEnum(Master->OverlapType, OverlapType);
  ReadEnum(Master->Apply, StatusApplyType);
  ReadEnum(Master->ChainSkillCondition, ChainSkillCondition);
}

bool IsIdenticalSkill(const DataTimeEffect& source, const DataTimeEffect& target) {
  // As plain text: a missing parameter is an empty one.
  std::string_view a = source.Master->SkillTypeParam, b = target.Master->SkillTypeParam;
  return source.EffectType == target.EffectType && a == b;
}

bool IsIdenticalSkillId(const DataTimeEffect& source, const DataTimeEffect& target) {
  // The id alone decides here, so two effects of one skill match even if their types or parameters
  // differ.
  return source.Master->SkillId == target.Master->SkillId;
}

}  // namespace Korvane

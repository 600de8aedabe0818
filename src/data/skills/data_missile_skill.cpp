/*
 * Turns the property rows of a skill into objects that can change. The numbers are copied out of
 * the row, so Merge and ForceSetLimitInheritCount alter one skill and leave the row as it is.
 */
#include "data/skills/data_missile_skill.h"

namespace Korvane {

DataMissileSkill::DataMissileSkill(Row<MissilePropertyMaster> master, int level)
    : Master(std::move(master)),
      Level(level),
      LimitInheritCount(Master->LimitInheritCount),
      SkillValue(Master->SkillValue),
      Param1(Master->Param1),
      Param2(Master->Param2),
      Param3(Master->Param3),
      Param4(Master->Param4),
      Param5(Master->Param5),
      Param6(Master->Param6) {
  if (!ReadEnum(Master->SkillType, SkillType)) LogError("parsing error : {}", Master->SkillType);
  ReadEnum(Master->AttachEffectPos, AttachPos);
  if (!Master->TimeEffectId.empty()) {
    // The effect is at level 1, whatever the level of the skill.
    if (auto effect = TimeEffectMaster::GetOrDefault(Master->TimeEffectId))
      TimeEffect = std::make_shared<DataTimeEffect>(effect, 1);
    else
      LogError("Not found time Effect : {}", Master->TimeEffectId);
  }
  if (!Master->MonsterDamageBonusId.empty())
    MonsterDamageBonus = std::make_shared<DataMonsterDamageBonus>(Master->MonsterDamageBonusId);
}

bool DataMissileSkill::Merge(const DataMissileSkill& data) {
  // Looks only at the type of `data`, so the caller has to pair skills of one type. Some add up by
  // level, 1 and 2 making 3, others by value, 100 and 50 making 150 with Level untouched.
  switch (data.SkillType) {
    case E_MissileSkillType::MissileAddForward:
    case E_MissileSkillType::MissileAddBack:
    case E_MissileSkillType::MissileAddSide:
    case E_MissileSkillType::MissileAddDiagonal:
    case E_MissileSkillType::Penetrate:
      Level += data.Level;
      return true;
    case E_MissileSkillType::AddScale:
    case E_MissileSkillType::AddSpeed:
    case E_MissileSkillType::ScaleAcceleration:
      SkillValue += data.SkillValue;
      return true;
    default:
      return false;
  }
}

DataMissileSkillGroup::DataMissileSkillGroup(std::string_view key, int level) {
  for (auto& row : MissilePropertyMaster::Where<&MissilePropertyMaster::SkillId>(key))
    Skills.push_back(std::make_shared<DataMissileSkill>(row, level));
}

}  // namespace Korvane

#pragma once

#include "data/enums/game_enums.h"
#include "master/skill_masters.h"

namespace Korvane {

class ConditionPropertyUp;

// A buff, a debuff or crowd control that lasts for a time, at a level.
class DataTimeEffect {
 public:
  DataTimeEffect(Row<TimeEffectMaster> master, int level);

  bool TransferWhenTagged() const { return Master->PassTagCharacter == 1; }

  Row<TimeEffectMaster> Master;
  int Level;
  E_TimeEffect EffectType{};
  E_CharacterPosition AttachPosition{};
  E_TimeEffectCategory Category{};
  E_TimeEffectOverlapType OverlapType{};
  E_TimeEffectStatusApplyType StatusApplyType{};
  E_TimeEffectChainSkillCondition ChainSkillCondition{};

  // From whoever casts it.
  int CustomValueByExternal = 0;
  std::vector<std::shared_ptr<ConditionPropertyUp>> ConditionPropertiesByExternal;
};

// The same effect, whatever row it comes from.
bool IsIdenticalSkill(const DataTimeEffect& source, const DataTimeEffect& target);
bool IsIdenticalSkillId(const DataTimeEffect& source, const DataTimeEffect& target);

}  // namespace Korvane

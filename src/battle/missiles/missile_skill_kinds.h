#pragma once

#include "battle/missiles/missile_skill_base.h"

namespace Korvane {

// Not yet initialised; null for types of other families.

// Further missiles, explosions.
Shared<MissileSkillBase> MakeMissileAddingSkill(E_MissileSkillType type);
// Hits that spread to those nearby.
Shared<MissileSkillBase> MakeChainSkill(E_MissileSkillType type);
// More damage and critical hits under a condition.
Shared<MissileSkillBase> MakeConditionSkill(E_MissileSkillType type);
// Size and speed, penetration and reflection.
Shared<MissileSkillBase> MakeFlightSkill(E_MissileSkillType type);
// Time effects, pets, black holes and forced tags.
Shared<MissileSkillBase> MakeSpecialSkill(E_MissileSkillType type);

// Where the controlled hero's shots come from; null for none.
Object* HeroShootPoint();
// The same missile with another row of its own, which other missiles don't see.
template <class Change>
Shared<DataMissile> WithOwnRow(const DataMissile& data, Change change) {
  auto row = std::make_shared<MissileMaster>(*data.Master);
  change(*row);
  auto copy = std::make_shared<DataMissile>(data);
  copy->Master = std::move(row);
  return copy;
}

}  // namespace Korvane

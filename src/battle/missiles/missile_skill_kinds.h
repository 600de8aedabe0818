#pragma once

#include "battle/missiles/missile_skill_base.h"

namespace Korvane {

// Not yet initialised; null for types of other families.

// Further missiles, explosions.
std::shared_ptr<MissileSkillBase> MakeMissileAddingSkill(E_MissileSkillType type);
// Hits that spread to those nearby.
std::shared_ptr<MissileSkillBase> MakeChainSkill(E_MissileSkillType type);
// More damage and critical hits under a condition.
std::shared_ptr<MissileSkillBase> MakeConditionSkill(E_MissileSkillType type);
// Size and speed, penetration and reflection.
std::shared_ptr<MissileSkillBase> MakeFlightSkill(E_MissileSkillType type);
// Time effects, pets, black holes and forced tags.
std::shared_ptr<MissileSkillBase> MakeSpecialSkill(E_MissileSkillType type);

// Where the controlled hero's shots come from; null for none.
Object* HeroShootPoint();
// The same missile with another row of its own, which other missiles don't see.
template <class Change>
std::shared_ptr<DataMissile> WithOwnRow(const DataMissile& data, Change change) {
  auto row = std::make_shared<MissileMaster>(*data.Master);
  change(*row);
  auto copy = std::make_shared<DataMissile>(data);
  copy->Master = std::move(row);
  return copy;
}

}  // namespace Korvane

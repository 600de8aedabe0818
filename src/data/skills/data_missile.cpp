/*
 * Sets up a missile from its master row and works out its speed, skill rate and knockback. The
 * prefab and the settings for shooting in flight are copied from the row, so they can be changed
 * for one missile alone.
 */
#include "data/skills/data_missile.h"

#include "data/characters/units.h"
#include "engine/core/random.h"

namespace Korvane {

DataMissile::DataMissile(Row<MissileMaster> master)
    : Master(std::move(master)),
      Prefab(Master->Prefab),
      MoveMissileScript(Master->MoveMissileScript),
      MoveMissileStartDelay(Master->MoveMissileStartDelay),
      MoveMissileRepeatTime(Master->MoveMissileRepeatTime),
      MoveMissileLimitCount(Master->MoveMissileLimitCount) {
  ReadEnum(Master->BulletType, MissileType);
  ReadEnum(Master->SpawnPosition, SpawnPositionType);
  ReadEnum(Master->ElementType, ElementType);
  for (auto* key : {&Master->MissileProperty1, &Master->MissileProperty2}) {
    // Either property may be blank; the skills of both end up in one list.
    if (key->empty()) continue;
    for (auto& skill : DataMissileSkillGroup(*key, 1).Skills) SelfMissileSkills.push_back(skill);
  }
}

int DataMissile::SpeedStart() const { return Random::Range(Master->SpeedStartMin, Master->SpeedStartMax); }

float DataMissile::SkillRate() const { return ConvertIntToRate(Master->SkillRate); }

int DataMissile::Knockback() const {
  // A forced knockback of 1 or more replaces the stored one. SetKnockback has scaled the stored
  // one already, so it isn't scaled again: at a rate of 0.5, 30 is stored and returned as 15.
  if (Master->ForceKnockBack < 1) return _knockback;
  return MathfExt::RoundToEvenInt(ConvertIntToRate(Master->KnockbackRate) *
                                  static_cast<float>(Master->ForceKnockBack));
}

void DataMissile::SetKnockback(int knockback) {
  _knockback =
      MathfExt::RoundToEvenInt(ConvertIntToRate(Master->KnockbackRate) * static_cast<float>(knockback));
}

}  // namespace Korvane

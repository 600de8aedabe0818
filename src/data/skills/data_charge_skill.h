#pragma once

#include "data/skills/data_missile_script.h"
#include "master/equip_masters.h"

namespace Korvane {

// One step of a weapon's charge attack: the longer the attack is held, the higher the step.
struct DataChargeSkill {
  explicit DataChargeSkill(Row<EquipWeaponChargeMaster> master);
  // The same step without its enhanced script; the plain script and the time effect are shared.
  DataChargeSkill Copy() const;

  Row<EquipWeaponChargeMaster> Master;  // with the times, powers and distances
  Shared<DataMissileScript> MissileScript;
  Shared<DataMissileScript> EnhancedMissileScript;
  Shared<DataTimeEffect> TimeEffect;  // when the attack is released; null for none
};

}  // namespace Korvane

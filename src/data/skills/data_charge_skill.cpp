/*
 * Builds a charge step from its row, with an optional time effect, and copies it.
 */
#include "data/skills/data_charge_skill.h"

namespace Korvane {

DataChargeSkill::DataChargeSkill(Row<EquipWeaponChargeMaster> master) : Master(std::move(master)) {
  auto& key = Master->TimeEfffect;
  if (key.empty()) return;
  if (auto effect = TimeEffectMaster::GetOrDefault(key))
    TimeEffect = std::make_shared<DataTimeEffect>(effect, 1);
  else
    LogError("ChargeSkill {} TimeEffect {} not available", Master->id, key);
}

DataChargeSkill DataChargeSkill::Copy() const {
  auto copy = *this;
  // Only the copy's pointer is cleared; this step keeps its enhanced script.
  copy.EnhancedMissileScript = nullptr;
  return copy;
}

}  // namespace Korvane

#pragma once

#include "data/equipment/data_equip.h"
#include "data/skills/data_charge_skill.h"

namespace Korvane {

// The equipment that decides how a hero attacks. Most weapons only lie in the bag, so it makes its attacks
// when they are first asked for.
class DataEquipWeapon final : public DataEquip {
 public:
  DataEquipWeapon(Row<EquipWeaponMaster> master, Row<EquipMaster> equipMaster, int level,
                  const std::vector<EquipmentOption>& options);

  // From now on its attacks are those made for this hero, by the name in its row, wherever there are such.
  // Only a hero's weapon has charge attacks.
  void SetWeaponTypes(E_ElementType elementType, const std::string& heroName);

  const MissileScripts& MissileBaseScripts();
  // The charge attack grows step by step while it is held.
  Rows<EquipWeaponChargeMaster> ChargeSteps() const;
  // The steps with their effects and attacks. A step may lack a script.
  const std::vector<Shared<DataChargeSkill>>& ChargeSkills();
  MissileScripts GetChargeMissileScript();
  MissileScripts GetChargeEnhancedMissileScript();

  float AttackCoolTime() const { return WeaponMaster->AttackCooltime; }
  float DamageStopTime() const { return WeaponMaster->DamageStopTime; }
  float RangeCheckDistance() const { return WeaponMaster->RangeCheck; }
  bool IsUniqueWeapon() const { return WeaponAnimationType == E_WeaponAnimationType::Unique; }
  bool IsUniqueWeaponMatch(int heroGroupKey) const {
    return IsExclusiveWeapon() && Master->PrivateTarget == heroGroupKey;
  }
  bool IsCloseRangeWeapon() const {
    return WeaponType == E_WeaponType::Sword || WeaponType == E_WeaponType::Blunt;
  }
  // Where its model is held.
  const char* GetWeaponTransformName() const;

  // Another's stats and abilities in place of its own.
  void TakeStrength(const DataEquipWeapon& other) {
    _stats = other._stats;
    AbilitySkills = other.AbilitySkills;
  }

  Row<EquipWeaponMaster> WeaponMaster;
  E_WeaponType WeaponType{};
  E_WeaponAnimationType WeaponAnimationType{};
  E_ElementType ElementType = E_ElementType::Neutral;

 private:
  void MakeScripts();
  void MakeBaseScripts();
  void MakeChargeScripts(DataChargeSkill& skill) const;
  bool AddBaseScript(const std::string& id, DataMissile::E_RangeType range);
  Shared<DataMissileScript> FindScript(const std::string& id) const;

  std::optional<std::string> _heroName;
  bool _hasScripts = false;
  MissileScripts _baseScripts;
  std::vector<Shared<DataChargeSkill>> _chargeSkills;
};

}  // namespace Korvane

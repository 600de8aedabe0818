#pragma once

#include "data/skills/data_missile.h"

namespace Korvane {

// An attack: missiles, each with the row that says how it is fired. It owns its missiles.
class DataMissileScript {
 public:
  struct DataEntity {
    E_MissileShootPos ShootPos{};
    Row<MissileScriptMaster> ScriptMaster;
    Shared<Korvane::DataMissile> DataMissile;  // null where its row is missing
  };

  DataMissileScript() = default;
  explicit DataMissileScript(std::string_view id);
  // Null for an empty id.
  static Shared<DataMissileScript> Create(std::string_view id);
  // A script that fires just this missile, once, in the pattern of `row`.
  static Shared<DataMissileScript> CreateCustom(Shared<DataMissile> missile, MissileScriptMaster row = {});
  // Null for an empty id and, with an error, for an unknown one.
  static Shared<DataMissile> TryGetMissile(std::string_view id);

  // Seconds until the first shot of each row is gone. Later ones may outlast it.
  float MissileDuration() const;

  // Marks for all its missiles.
  void SetKnockback(int knockback);
  void SetAttackType(DataMissile::E_AttackType type);
  void SetElementType(E_ElementType type);
  void SetWeaponType(E_WeaponType type);
  void SetRangeType(DataMissile::E_RangeType type);
  void SetIsOutsideRange();
  // The missiles share the list of skills; each gets its own copy of the list of bonuses.
  void ApplyMissileSkills(std::shared_ptr<MissileSkills> skills);
  void ApplyMonsterDamageBonus(const std::vector<Shared<DataMonsterDamageBonus>>& bonuses);
  // Leaves nulls in the shared list, and so for everyone who has it.
  void ClearMissileSkills();

  std::vector<DataEntity> Scripts;

 private:
  template <class F>
  void ForEachMissile(F change);
};

using MissileScripts = std::vector<Shared<DataMissileScript>>;

}  // namespace Korvane

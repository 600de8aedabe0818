/*
 * Builds attacks from script rows and marks their missiles. Each entry pairs a row with a missile,
 * or with null where none was found, so whatever touches missiles has to skip nulls; the setters
 * leave that to ForEachMissile. Marks are written straight into the missile objects, so anyone
 * else who holds one, such as the caller of CreateCustom, sees them too.
 */
#include "data/skills/data_missile_script.h"

namespace Korvane {

DataMissileScript::DataMissileScript(std::string_view id) {
  for (auto& row : MissileScriptMaster::Where<&MissileScriptMaster::Key>(id))
    Scripts.push_back({.ScriptMaster = row, .DataMissile = TryGetMissile(row->MissileId)});
  // An unknown id is only logged, so Create still hands out a script then, one without entries;
  // the empty id stays silent.
  if (Scripts.empty() && !id.empty()) LogError("MissileScriptMaster not found : {}", id);
}

Shared<DataMissileScript> DataMissileScript::Create(std::string_view id) {
  return id.empty() ? nullptr : std::make_shared<DataMissileScript>(id);
}

Shared<DataMissileScript> DataMissileScript::CreateCustom(Shared<DataMissile> missile,
                                                          MissileScriptMaster row) {
  // `row` is a copy, so this leaves the caller's row as it was.
  row.ShotCount = 1;
  auto script = std::make_shared<DataMissileScript>();
  script->Scripts.push_back({.ScriptMaster = std::make_shared<MissileScriptMaster>(std::move(row)),
                             .DataMissile = std::move(missile)});
  return script;
}

Shared<DataMissile> DataMissileScript::TryGetMissile(std::string_view id) {
  if (id.empty()) return nullptr;
  // A new object each time, so marks set on one missile don't reach another of the same row.
  if (auto row = MissileMaster::GetOrDefault(id)) return std::make_shared<DataMissile>(row);
  LogError("Missile master not found : {}", id);
  return nullptr;
}

float DataMissileScript::MissileDuration() const {
  float duration = 0;
  for (auto& script : Scripts) {
    // Two rows with delays 0.5 and 1 and lifetimes 2 and 1 give max(2.5, 2) = 2.5; without any
    // missile it stays 0.
    if (script.DataMissile)
      duration = std::max(duration, script.ScriptMaster->StartDelay + script.DataMissile->Master->LifeTime);
  }
  return duration;
}

template <class F>
void DataMissileScript::ForEachMissile(F change) {
  for (auto& script : Scripts) {
    if (script.DataMissile) change(*script.DataMissile);
  }
}

void DataMissileScript::SetKnockback(int knockback) {
  ForEachMissile([&](DataMissile& missile) { missile.SetKnockback(knockback); });
}

void DataMissileScript::SetAttackType(DataMissile::E_AttackType type) {
  ForEachMissile([&](DataMissile& missile) { missile.AttackType = type; });
}

void DataMissileScript::SetElementType(E_ElementType type) {
  ForEachMissile([&](DataMissile& missile) { missile.ElementType = type; });
}

void DataMissileScript::SetWeaponType(E_WeaponType type) {
  ForEachMissile([&](DataMissile& missile) { missile.WeaponType = type; });
}

void DataMissileScript::SetRangeType(DataMissile::E_RangeType type) {
  ForEachMissile([&](DataMissile& missile) { missile.RangeType = type; });
}

void DataMissileScript::SetIsOutsideRange() {
  ForEachMissile([](DataMissile& missile) { missile.IsOutsideRange = true; });
}

void DataMissileScript::ApplyMissileSkills(std::shared_ptr<MissileSkills> skills) {
  ForEachMissile([&](DataMissile& missile) {
    missile.DataMissileSkillsFromExternal = skills;
    // An earlier skill may have made it shoot in flight, and be gone by now.
    auto& row = *missile.Master;
    missile.MoveMissileScript = std::string(row.MoveMissileScript);
    missile.MoveMissileStartDelay = row.MoveMissileStartDelay;
    missile.MoveMissileRepeatTime = row.MoveMissileRepeatTime;
    missile.MoveMissileLimitCount = row.MoveMissileLimitCount;
  });
}

void DataMissileScript::ApplyMonsterDamageBonus(const std::vector<Shared<DataMonsterDamageBonus>>& bonuses) {
  ForEachMissile([&](DataMissile& missile) { missile.DamageBonusListFromExternal = bonuses; });
}

void DataMissileScript::ClearMissileSkills() {
  ForEachMissile([](DataMissile& missile) {
    if (missile.DataMissileSkillsFromExternal)
      std::ranges::fill(*missile.DataMissileSkillsFromExternal, nullptr);
  });
}

}  // namespace Korvane

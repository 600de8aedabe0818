/*
 * Adds to a piece of equipment the attacks that a weapon makes, built from missile scripts found
 * by name. The constructor builds none: the first call of MissileBaseScripts or ChargeSkills runs
 * MakeScripts, which makes both kinds at once and keeps them. SetWeaponTypes marks them stale, so
 * the next call builds new ones for the hero's name and element.
 */
#include "data/equipment/data_equip_weapon.h"

namespace Korvane {

DataEquipWeapon::DataEquipWeapon(Row<EquipWeaponMaster> master, Row<EquipMaster> equipMaster, int level,
                                 const std::vector<EquipmentOption>& options)
    : DataEquip(std::move(equipMaster), level, options), WeaponMaster(std::move(master)) {
  if (!ReadEnum(WeaponMaster->WeaponType, WeaponType))
    LogError("Invalid weapon type : {}", WeaponMaster->WeaponType);
  if (!ReadEnum(WeaponMaster->AnimationType, WeaponAnimationType))
    LogError("Invalid weapon animation type : {}", WeaponMaster->AnimationType);
}

// Lists fetched earlier by reference keep the old scripts until the next request, which clears and
// refills them.
void DataEquipWeapon::SetWeaponTypes(E_ElementType elementType, const std::string& heroName) {
  ElementType = elementType;
  _heroName = heroName;
  _hasScripts = false;
}

Rows<EquipWeaponChargeMaster> DataEquipWeapon::ChargeSteps() const {
  auto& group = WeaponMaster->ChargeSkillGroupKey;
  if (group.empty()) return {};
  return EquipWeaponChargeMaster::Where<&EquipWeaponChargeMaster::ChargeSkillGroupKey>(group);
}

const MissileScripts& DataEquipWeapon::MissileBaseScripts() {
  MakeScripts();
  return _baseScripts;
}

const std::vector<Shared<DataChargeSkill>>& DataEquipWeapon::ChargeSkills() {
  MakeScripts();
  return _chargeSkills;
}

// Keeps a null for a step without a script, so an index here still belongs to the same step in
// ChargeSkills.
MissileScripts DataEquipWeapon::GetChargeMissileScript() {
  MissileScripts scripts;
  for (auto& skill : ChargeSkills()) scripts.push_back(skill->MissileScript);
  return scripts;
}

MissileScripts DataEquipWeapon::GetChargeEnhancedMissileScript() {
  MissileScripts scripts;
  for (auto& skill : ChargeSkills()) scripts.push_back(skill->EnhancedMissileScript);
  return scripts;
}

const char* DataEquipWeapon::GetWeaponTransformName() const {
  switch (WeaponType) {
    case E_WeaponType::Staff:
      return "staff";
    case E_WeaponType::Book:
      return "book";
    case E_WeaponType::Gun:
      return "gun";
    case E_WeaponType::Blunt:
      return "blunt";
    default:
      return "sword";
  }
}

void DataEquipWeapon::MakeScripts() {
  if (std::exchange(_hasScripts, true)) return;
  MakeBaseScripts();
  _chargeSkills.clear();
  for (auto& step : ChargeSteps()) {
    _chargeSkills.push_back(std::make_shared<DataChargeSkill>(step));
    if (_heroName) MakeChargeScripts(*_chargeSkills.back());
  }
}

void DataEquipWeapon::MakeBaseScripts() {
  using Range = DataMissile::E_RangeType;
  auto range = WeaponMaster->AttackType == "Long_Range" ? Range::Long : Range::Close;
  _baseScripts.clear();
  for (auto* skill : {&WeaponMaster->BaseSkill1, &WeaponMaster->BaseSkill2, &WeaponMaster->BaseSkill3}) {
    // With skill "Slash" and hero "Ann", "Slash_Ann" is tried first and "Slash" only if that has
    // no rows. A skill with neither adds nothing, so positions in the list need not match the
    // three columns.
    if (!_heroName || !AddBaseScript(*skill + "_" + *_heroName, range)) AddBaseScript(*skill, range);
  }
  // A hero may add a ranged form of the first skill; it is marked long even on a close weapon.
  if (_heroName) AddBaseScript(WeaponMaster->BaseSkill1 + "_Range", Range::Long);
  for (auto& script : _baseScripts) {
    if (_heroName) script->SetElementType(ElementType);
    script->SetWeaponType(WeaponType);
  }
}

bool DataEquipWeapon::AddBaseScript(const std::string& id, DataMissile::E_RangeType range) {
  auto script = FindScript(id);
  if (!script) return false;
  script->SetRangeType(range);
  _baseScripts.push_back(std::move(script));
  return true;
}

void DataEquipWeapon::MakeChargeScripts(DataChargeSkill& skill) const {
  std::string id = skill.Master->MissileId;
  if (id.empty()) return;
  // The name that is found decides the enhanced one as well: "Bolt_Ann" leads to
  // "Bolt_Ann_Enhanced", plain "Bolt" to "Bolt_Enhanced".
  if ((skill.MissileScript = FindScript(id + "_" + *_heroName)))
    id += "_" + *_heroName;
  else
    skill.MissileScript = FindScript(id);
  skill.EnhancedMissileScript = FindScript(id + "_Enhanced");
  if (skill.MissileScript) skill.MissileScript->SetElementType(ElementType);
  for (auto& script : {skill.MissileScript, skill.EnhancedMissileScript})
    if (script) script->SetAttackType(DataMissile::E_AttackType::ChargeSkill);
}

Shared<DataMissileScript> DataEquipWeapon::FindScript(const std::string& id) const {
  // Asks the table first, so that a missing name gives null and callers can try another. Each hit
  // is a new object, which callers can then give their own range, element and type.
  if (id.empty() || MissileScriptMaster::Where<&MissileScriptMaster::Key>(id).empty()) return nullptr;
  auto script = std::make_shared<DataMissileScript>(id);
  script->SetKnockback(WeaponMaster->Knockback);
  return script;
}

}  // namespace Korvane

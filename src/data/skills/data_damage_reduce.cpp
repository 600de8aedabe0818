/*
 * Decides whether a damage reduction applies. A reduction takes its type and rate from a row, and
 * a group gathers the rows that share a key. The IsActive overloads for hits go by the damage type
 * or the target's movement; the one for an enemy goes by its grade, reinforcement or monster
 * types. They only answer yes or no: applying ReduceRate is left to the caller.
 */
#include "data/skills/data_damage_reduce.h"

#include "data/characters/data_character_enemy.h"

namespace Korvane {
namespace {

// Relies on the enum's order: a new damage-over-time type must stand between these two to be
// counted.
bool IsDotDamage(E_DamageType type) {
  return type >= E_DamageType::DotDamage && type <= E_DamageType::DotDamage_Lightning;
}

bool IsTrap(E_DamageType type) { return type == E_DamageType::Trap || type == E_DamageType::GroundTrap; }

}  // namespace

DataDamageReduce::DataDamageReduce(const DamageReduceMaster& master)
    : ReduceRate(ConvertIntToRate(master.SkillValue)) {
  ReadEnum(master.SkillType, ReduceType);
}

bool DataDamageReduce::IsActive(E_DamageType damageType, bool isMove) const {
  switch (ReduceType) {
    case E_DamageReduceType::All:
      return true;
    case E_DamageReduceType::Move:
      // Movement alone decides; the type of the hit doesn't matter.
      return isMove;
    case E_DamageReduceType::DotDamageAll:
      return IsDotDamage(damageType);
    case E_DamageReduceType::TrapAll:
      return IsTrap(damageType);
    default:
      // Single types match through ConvertType, which never yields an enemy kind, so a reduction
      // such as MonType_Boss is inactive for hits.
      return ReduceType == ConvertType(damageType);
  }
}

bool DataDamageReduce::IsActive(std::span<const E_DamageType> damageTypes, bool isMove) const {
  // One matching type is enough; an empty list gives false, even for All.
  return std::ranges::any_of(damageTypes, [&](E_DamageType type) { return IsActive(type, isMove); });
}

bool DataDamageReduce::IsActive(const DataCharacterEnemy& executor) const {
  auto is = [&](E_MonsterType type) {
    return std::ranges::find(executor.MonsterTypes, type) != executor.MonsterTypes.end();
  };
  switch (ReduceType) {
    case E_DamageReduceType::MonType_Normal:
      return executor.Grade == E_EnemyGrade::Normal;
    case E_DamageReduceType::MonType_Champion:
      // A champion is known by its reinforcement, not by its grade.
      return executor.IsReinforce;
    case E_DamageReduceType::MonType_Boss:
      return executor.Grade == E_EnemyGrade::Boss;
    case E_DamageReduceType::MonType_Ground:
      return is(E_MonsterType::Ground);
    case E_DamageReduceType::MonType_Sky:
      return is(E_MonsterType::Sky);
    case E_DamageReduceType::All:
      return is(E_MonsterType::All);
    default:
      return false;
  }
}

E_DamageReduceType DataDamageReduce::ConvertType(E_DamageType type) {
  switch (type) {
    case E_DamageType::MeleeMissile:
      return E_DamageReduceType::MeleeMissile;
    case E_DamageType::Trap:
      return E_DamageReduceType::Trap;
    case E_DamageType::GroundTrap:
      return E_DamageReduceType::GroundTrap;
    case E_DamageType::DotDamage_Poison:
      return E_DamageReduceType::DotDamage_Poison;
    case E_DamageType::DotDamage_Fire:
      return E_DamageReduceType::DotDamage_Fire;
    case E_DamageType::DotDamage_Lightning:
      return E_DamageReduceType::DotDamage_Lightning;
    case E_DamageType::BodyAttack:
      return E_DamageReduceType::BodyAttack;
    case E_DamageType::Boss:
      return E_DamageReduceType::Boss;
    default:
      // Damage types without a case above count as missiles.
      return E_DamageReduceType::Missile;
  }
}

DataDamageReduceGroup::DataDamageReduceGroup(std::string_view key) {
  for (auto& row : DamageReduceMaster::Where<&DamageReduceMaster::Key>(key)) Datas.emplace_back(*row);
}

}  // namespace Korvane

/*
 * Builds descriptions of attacks and derives new ones from them. Every way of copying ends in
 * Copy(damageRate), which passes the main values through the constructor and sets others by hand;
 * the rest add what they keep on top. A new field therefore stays at its default in copies until
 * one of these methods carries it over.
 */
#include "battle/rules/damage_parameter.h"

#include "framework/data/util/mathf_ext.h"

namespace Korvane {

DamageParameter::DamageParameter(E_DamageType damageType, int attack, Object* executor, float rate,
                                 DamageCalculateType calculateType, int additionalAttack)
    : DamageTypes{damageType},
      AttackRate(rate),
      Executor(executor),
      _attack(attack),
      _additionalAttack(additionalAttack),
      _damageCalculateType(calculateType) {}

DamageParameter::DamageParameter(E_DamageType damageType, int attack, Object* executor, float damageStopTime,
                                 int critical, float criticalRate, float damageRate,
                                 DamageCalculateType calculateType, int additionalAttack)
    : DamageParameter(damageType, attack, executor, damageRate, calculateType, additionalAttack) {
  StopByDamageTime = damageStopTime;
  Critical = critical;
  CriticalDamageRate = criticalRate;
}

std::shared_ptr<DamageParameter> DamageParameter::Copy(float damageRate) const {
  // The constructor takes a single type, so the first one goes in and the full list replaces it
  // below; at() throws if DamageTypes is empty. The attack passed on is the one before the
  // missile's rate.
  auto copy = MakeRecycled<DamageParameter>(DamageTypes.at(0), _attack, Executor.Get(), StopByDamageTime,
                                            Critical, CriticalDamageRate, damageRate, _damageCalculateType);
  copy->DamageTypes = DamageTypes;
  copy->ElementType = ElementType;
  copy->BossDamageRate = BossDamageRate;
  copy->ElementDamageRate = ElementDamageRate;
  copy->CharacterAttackRate = CharacterAttackRate;
  return copy;
}

std::shared_ptr<DamageParameter> DamageParameter::Copy() const {
  auto copy = Copy(AttackRate);
  copy->IsRelicDamage = IsRelicDamage;
  return copy;
}

// Goes through Copy(), so unlike the overload with a rate it stays a relic's attack.
std::shared_ptr<DamageParameter> DamageParameter::Copy(Object* attacker) const {
  auto copy = Copy();
  copy->Executor = attacker;
  return copy;
}

std::shared_ptr<DamageParameter> DamageParameter::Copy(Object* attacker, float damageRate) const {
  auto copy = Copy(damageRate);
  copy->Executor = attacker;
  return copy;
}

std::shared_ptr<DamageParameter> DamageParameter::CopyWithProperties() const {
  auto copy = Copy();
  copy->_monsterDamageBonusList = _monsterDamageBonusList;
  copy->_conditionPropertyUp = _conditionPropertyUp;
  // Plain copies go back to the default here and can be critical even if this attack can't.
  copy->_applyCritical = _applyCritical;
  copy->IsAreaOfEffect = IsAreaOfEffect;
  return copy;
}

// A missile rate of 0.5 turns an attack of 80 into 40; AttackRate comes in later, in BaseDamage.
int DamageParameter::Attack() const {
  return MathfExt::RoundUpToInt(_missileAttackRate * static_cast<float>(_attack));
}

// The team's value serves as the index, so it has to be below 3.
void DamageParameter::SetExtensionAttackByTeam(E_Team targetTeam, int attack) {
  _extensionAttackByTeam[static_cast<size_t>(targetTeam)] = attack;
}

void DamageParameter::AddDamageType(E_DamageType type) {
  if (!IsDamageType(type)) DamageTypes.push_back(type);
}

bool DamageParameter::IsDamageType(E_DamageType type) const {
  return std::ranges::find(DamageTypes, type) != DamageTypes.end();
}

bool DamageParameter::IsHeroSpecialAttack() const {
  return IsDamageType(E_DamageType::ChargeAttack) || IsDamageType(E_DamageType::TagSkill) ||
         IsDamageType(E_DamageType::Trap);
}

}  // namespace Korvane

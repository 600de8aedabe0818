#pragma once

#include <optional>

#include "battle/room/battle_enums.h"
#include "battle/rules/condition_property_up.h"
#include "data/enums/game_enums.h"
#include "engine/object/object.h"

namespace Korvane {

class DataMonsterDamageBonus;
class GoCharacterBase;

using ConditionPropertyUps = std::vector<std::shared_ptr<ConditionPropertyUp>>;
using MonsterDamageBonuses = std::vector<Shared<DataMonsterDamageBonus>>;

// Describes an attack. Whoever attacks makes one; the target's stats turn it into a number.
class DamageParameter {
 public:
  // PercentHp: the attack is ‰ of the target's greatest hit points; NormalWithPercentHp adds the additional
  // attack to that.
  NESTED_ENUM(DamageCalculateType, Normal, PercentHp, NormalWithPercentHp);

  // Of an attack that is critical by its bonuses alone. The executor may be null.
  DamageParameter(E_DamageType damageType, int attack, Object* executor, float rate = 1,
                  DamageCalculateType calculateType = DamageCalculateType::Normal, int additionalAttack = 0);
  DamageParameter(E_DamageType damageType, int attack, Object* executor, float damageStopTime, int critical,
                  float criticalRate, float damageRate,
                  DamageCalculateType calculateType = DamageCalculateType::Normal, int additionalAttack = 0);

  // Copies leave out what belongs to one missile: its rate, its flight, additional attack and attacks by
  // team. Bonuses are shared by CopyWithProperties alone.
  std::shared_ptr<DamageParameter> Copy() const;
  std::shared_ptr<DamageParameter> Copy(float damageRate) const;  // no longer of a relic
  std::shared_ptr<DamageParameter> Copy(Object* attacker) const;
  std::shared_ptr<DamageParameter> Copy(Object* attacker, float damageRate) const;
  std::shared_ptr<DamageParameter> CopyWithProperties() const;

  int Attack() const;
  int AttackForTimeEffect() const { return _attack; }  // whatever the missile's rate
  void UpdateAttack(int attack) { _attack = attack; }
  void SetMissileAttackRate(float rate) { _missileAttackRate = rate; }
  // Replaces the attack for targets of that team.
  void SetExtensionAttackByTeam(E_Team targetTeam, int attack);
  void SetApplyCritical(bool apply) { _applyCritical = apply; }
  // The lists themselves are kept: what is added later counts too.
  void SetMonsterDamageBonus(std::shared_ptr<MonsterDamageBonuses> bonuses) {
    _monsterDamageBonusList = std::move(bonuses);
  }
  void SetConditionPropertyUp(std::shared_ptr<ConditionPropertyUps> bonuses) {
    _conditionPropertyUp = std::move(bonuses);
  }

  void AddDamageType(E_DamageType type);
  bool IsDamageType(E_DamageType type) const;
  bool IsHeroSpecialAttack() const;

  struct Result {
    int Damage = 0;
    bool IsCritical = false;
  };
  // What it does to the character. Dice are thrown each time, and bonuses hear whether they counted.
  Result ResultDamage(GoCharacterBase& character) const;

  std::vector<E_DamageType> DamageTypes;
  int Critical = 0;               // ‰
  float CriticalDamageRate = 0;   // added to a critical hit, as a share of the damage
  float BossDamageRate = 0;       // added for bosses
  float AttackRate = 1;           // of the skill or missile
  float CharacterAttackRate = 1;  // of the attacker's step
  float StopByDamageTime = 0;     // nothing reads it: missiles have a HitStopTime
  E_ElementType ElementType = E_ElementType::Neutral;
  float ElementDamageRate = 0;      // added to the element's advantage
  Ptr<Object> Executor;             // who attacks; null for nobody
  float ElapsedTimeForMissile = 0;  // seconds of flight
  bool IsRelicDamage = false;
  bool IsAreaOfEffect = false;
  bool ApplyShooterAsKnockbackOrigin = false;  // pushes away from the executor, not from the missile

 private:
  struct Hit;
  int GetConditionPropertyUp(const Hit& hit, ConditionPropertyUp::E_Property property) const;
  float GetElementModifier(const GoCharacterBase& character) const;
  float DistanceTo(const GoCharacterBase& character) const;
  int BaseDamage(const GoCharacterBase& character) const;
  int MonsterBonus(const Hit& hit) const;

  int _attack;
  float _missileAttackRate = 1;
  int _additionalAttack = 0;
  DamageCalculateType _damageCalculateType;
  std::shared_ptr<MonsterDamageBonuses> _monsterDamageBonusList;  // null for none, as the next
  std::shared_ptr<ConditionPropertyUps> _conditionPropertyUp;
  std::array<std::optional<int>, 3> _extensionAttackByTeam;
  bool _applyCritical = true;
};

}  // namespace Korvane

#pragma once

#include <functional>

#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Korvane {

class DataCharacter;

// A character's stats in battle, and its hit points. Buffs add to a stat and later take the same amount away.
//
// Chances are per mille, rates 1 for all of it, speeds units a second, but those of attacks per cent.
class CharacterStatus {
 public:
  struct HpParam {
    float Rate = 0;
    int Hp = 0;
    int MaxHp = 0;
  };

  virtual ~CharacterStatus();
  // What the status does by itself ends with the owner.
  virtual void Init(Shared<DataCharacter> dataCharacter, Object& owner);
  virtual void Dispose() {}

  Subject<HpParam> OnUpdateHp;
  Subject<> OnDie;
  Subject<int> OnUpdateAttackSpeed, OnUpdateAttack;

  int Hp() const { return _hp; }
  virtual int MaxHp() const { return _maxHp; }
  virtual int Atk() const { return std::max(_atk + _timed.Atk, 0); }
  virtual int AtkSpeed() const { return _atkSpeed + _timed.AtkSpeed; }
  int Def() const { return _def + _timed.Def; }
  virtual int Critical() const { return std::max(_critical + _timed.Critical, 0); }
  virtual float CriticalDamageRate() const { return std::max(_criticalDamage + _timed.CriticalDamage, 0.0f); }
  virtual float MoveSpeed() const;
  virtual float AddHealRate() const { return _addHealRate; }
  virtual int EvasionMissile() const { return _evasionMissile + _timed.Evasion; }
  virtual int EvasionMelee() const { return _evasionMelee + _timed.Evasion; }
  int Hit() const { return _hit; }
  int CriticalDamageReduce() const { return _criticalDamageReduce; }
  int ElementDamageReduce() const { return _elementDamageReduce; }
  virtual float ElementDamageRate() const { return _elementDamageRate; }
  virtual float BossDamageRate() const { return _bossDamageRate; }
  float DamageReduceRate() const { return _timed.DamageReduce; }
  float DamageIncreaseRate() const { return _timed.DamageIncrease; }

  // Without buffs.
  int BaseAtk() const { return _atk; }
  int BaseAtkSpeed() const { return _atkSpeed; }
  int BaseMaxHp() const { return _maxHp; }
  int BaseDef() const { return _def; }
  int BaseCritical() const { return _critical; }
  float BaseCriticalDamage() const { return _criticalDamage; }
  float BaseMoveSpeed() const { return _moveSpeed; }
  int BaseCriticalDamageReduce() const { return _criticalDamageReduce; }
  int BaseElementDamageReduce() const { return _elementDamageReduce; }
  int BaseHp() const { return _hp; }  // what is left of them

  HpParam GetHpInfo() const;
  bool IsDie() const { return _hp < 1 && !_isNoDie; }
  void Damaged(int damage);
  // Somebody else takes the damage from now on; null gives it back.
  void SetDamageInjection(std::function<void(int damage)> take) { _damageInjection = std::move(take); }
  bool HandsDamageOver() const { return _damageInjection != nullptr; }
  // The dead can't be healed, only revived.
  void Heal(int heal);
  void SetHp(int hp);
  virtual void Revive(float reviveHpRate);
  void InstantKill();
  // Dies now if nothing is left, even one that can't die.
  void ForceCheckDeath();
  // Can't die, and slowly recovers.
  void SetNoDie();
  void SetNoDieWithNoRecovery(bool enable, bool checkDeath);

  // Takes all buffs away.
  void ResetBonus() { _timed = {}; }
  virtual void ApplyAttackSpeedUp(int speed);
  virtual void ApplyAttackUp(int atk);
  void ApplyCriticalUp(int critical) { _timed.Critical += critical; }
  void ApplyCriticalDamageUp(float criticalDamageRate) { _timed.CriticalDamage += criticalDamageRate; }
  void ApplyMoveSpeedUp(float speed) { _timed.MoveSpeed += speed; }
  void ApplyEvasion(int evasion) { _timed.Evasion += evasion; }
  void ApplyDefUp(int def) { _timed.Def += def; }
  void ApplyHealRateUp(float healRate) { _addHealRate += healRate; }
  void AddMoveSpeedRate(float rate);
  void ApplyDamageReduce(float rate) { _timed.DamageReduce += rate; }
  void ApplyDamageIncrease(float rate) { _timed.DamageIncrease += rate; }

 protected:
  // What buffs and debuffs add.
  struct Timed {
    int Atk = 0, AtkSpeed = 0, Def = 0, Critical = 0, Evasion = 0, MaxHp = 0;
    float CriticalDamage = 0, MoveSpeed = 0;
    float DamageReduce = 0, DamageIncrease = 0;
  };

  int _hp = 0, _maxHp = 0;
  int _atk = 0, _atkSpeed = 0, _def = 0, _critical = 0, _hit = 0;
  int _evasionMissile = 0, _evasionMelee = 0;
  int _criticalDamageReduce = 0, _elementDamageReduce = 0;
  float _criticalDamage = 0, _moveSpeed = 0, _addHealRate = 0;
  float _elementDamageRate = 0, _bossDamageRate = 0;
  float _moveSpeedRateBySystem = 1;
  bool _isHpHeld = false;  // above the maximum too
  Timed _timed;
  Ptr<Object> _parent;

 private:
  std::function<void(int)> _damageInjection;
  bool _isNoDie = false;
  Subscription _recovery;
};

}  // namespace Korvane

/*
 * Keeps a character's values in battle: Init copies them from the data, later calls change them,
 * and subscribers learn of changes to hit points, attack and attack speed through events. Damage
 * may be handed to an injected handler, in which case Damaged leaves _hp untouched. With _isNoDie
 * set a last hit leaves 0 hit points without OnDie, until ForceCheckDeath catches up on it. Init
 * must come before SetNoDie, which ties its recovery to _parent.
 */
#include "battle/rules/character_status.h"

#include "data/characters/data_character.h"
#include "data/characters/units.h"
#include "engine/core/loop.h"

namespace Korvane {

// The recovery captures `this`, so it must not outlive the status.
CharacterStatus::~CharacterStatus() { _recovery.Dispose(); }

void CharacterStatus::Init(Shared<DataCharacter> data, Object& owner) {
  _parent = owner;
  _hp = _maxHp = data->Hp();
  _atk = data->Atk();
  _atkSpeed = data->AtkSpeed();
  _def = data->Def();
  _critical = data->Critical();
  _hit = data->Hit();
  _evasionMissile = data->EvasionMissile();
  _evasionMelee = data->EvasionMelee();
  _criticalDamageReduce = data->CriticalDamageReduce();
  _elementDamageReduce = data->ElementDamageReduce();
  _moveSpeed = GetMoveSpeedForInGame(data->MoveSpeed());
  _criticalDamage = ConvertIntToRate(data->CriticalDamage());
  _elementDamageRate = data->ElementDamageRate();
  _bossDamageRate = data->BossDamageRate();
  _moveSpeedRateBySystem = 1;
  _addHealRate = 0;
  _timed = {};
}

float CharacterStatus::MoveSpeed() const {
  // The rate has a floor of a tenth: speed 5, a timed -2 and a rate of -0.5 give 3 * 0.1 = 0.3.
  return std::max((_moveSpeed + _timed.MoveSpeed) * std::max(_moveSpeedRateBySystem, 0.1f), 0.0f);
}

CharacterStatus::HpParam CharacterStatus::GetHpInfo() const {
  return {static_cast<float>(_hp) / static_cast<float>(MaxHp()), _hp, MaxHp()};
}

// ── Hit points ──

void CharacterStatus::Damaged(int damage) {
  if (IsDie()) return;
  if (_damageInjection) {
    // Called through a copy, as the handler may exchange or clear _damageInjection while it runs.
    auto take = _damageInjection;
    take(damage);
    return;
  }
  _hp -= damage;
  if (_hp > 0) {
    OnUpdateHp.Publish(GetHpInfo());
    return;
  }
  _hp = 0;
  OnUpdateHp.Publish({0, 0, MaxHp()});
  if (!_isNoDie) OnDie.Publish();
}

void CharacterStatus::Heal(int heal) {
  if (_hp < 1) return;
  SetHp(_hp + heal);
}

void CharacterStatus::SetHp(int hp) {
  _hp = _isHpHeld ? hp : std::min(hp, MaxHp());
  OnUpdateHp.Publish(GetHpInfo());
}

void CharacterStatus::Revive(float reviveHpRate) {
  // 75 at a rate of 0.5 is rounded up to 38; even a rate of 0 gives 1.
  _hp = std::max(MathfExt::RoundUpToInt(static_cast<float>(MaxHp()) * reviveHpRate), 1);
  OnUpdateHp.Publish(GetHpInfo());
}

void CharacterStatus::InstantKill() {
  // Reaches OnDie whatever _isNoDie or an injected handler says.
  _hp = 0;
  ForceCheckDeath();
}

void CharacterStatus::ForceCheckDeath() {
  if (_hp > 0) return;
  _hp = 0;
  OnUpdateHp.Publish({0, 0, MaxHp()});
  OnDie.Publish();
}

void CharacterStatus::SetNoDieWithNoRecovery(bool enable, bool checkDeath) {
  // Unchecked, who has nothing left by then lives until the next hit.
  if (!enable && !checkDeath && !IsDie()) _hp = std::max(_hp, 1);
  _isNoDie = enable;
  if (IsDie() && checkDeath) ForceCheckDeath();
}

void CharacterStatus::SetNoDie() {
  _isNoDie = true;
  _recovery.Dispose();
  _recovery = EveryFrame().Subscribe([this, waited = 0.0f, due = 0.0f]() mutable {
    waited += Time::Delta();
    if (waited <= 3) return;
    due += Time::Delta() * 400;
    if (due <= 1) return;
    due -= 1;
    Heal(1);
  });
  _recovery.AddTo(*_parent);
}

// ── Buffs ──

void CharacterStatus::ApplyAttackSpeedUp(int speed) {
  _timed.AtkSpeed += speed;
  OnUpdateAttackSpeed.Publish(AtkSpeed());
}

void CharacterStatus::ApplyAttackUp(int atk) {
  _timed.Atk += atk;
  OnUpdateAttack.Publish(Atk());
}

// Rates add up and don't multiply: 1 with 0.2 and 0.3 becomes 1.5.
void CharacterStatus::AddMoveSpeedRate(float rate) { _moveSpeedRateBySystem += rate; }

}  // namespace Korvane

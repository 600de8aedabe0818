/*
 * Offers damage for colliders with one of its target tags. Initialize makes the damage parameter
 * and sets the tags, Activate and Deactivate switch collider and effects together, and OnFrame
 * renews the contact at intervals while the trap is armed.
 */
#include "battle/gimmicks/go_trap_ground.h"

#include "battle/rules/damage_parameter.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(GoTrapGround);

void GoTrapGround::Initialize(const GimmickDamageTableMaster& damage, E_DamageType damageType) {
  if (!_collider) _collider = Get<engine::Collider>();
  _damageParam = std::make_shared<DamageParameter>(damageType, damage.PercentDamage, &Host(), 1.0f,
                                                   DamageParameter::DamageCalculateType::NormalWithPercentHp,
                                                   damage.NormalDamage);
  _targetTags = {Tag::Player};
}

void GoTrapGround::Initialize(const GimmickDamageTableMaster& damage, float resetTime) {
  Initialize(damage, E_DamageType::GroundTrap);
  // Without a collider _resetTime stays 0, which keeps OnFrame from using it.
  if (!_collider) return;
  _resetTime = resetTime;
  for (auto& effect : {StartEffect, EndEffect})
    if (effect) effect->SetActive(false);
}

void GoTrapGround::SetArmed(bool isArmed) {
  _isActive = isArmed;
  if (_collider) _collider->SetEnabled(isArmed);
  if (StartEffect) StartEffect->SetActive(isArmed);
  if (EndEffect) EndEffect->SetActive(!isArmed);
}

void GoTrapGround::Activate() { SetArmed(true); }
void GoTrapGround::Deactivate() { SetArmed(false); }

void GoTrapGround::SetEnemyKill() {
  // Needs the damage parameter, so Initialize must come first.
  _damageParam->SetExtensionAttackByTeam(E_Team::Enemy, 1000);
  _targetTags.push_back(Tag::Enemy);
}

bool GoTrapGround::IsTargetTag(engine::Tag tag) const {
  return std::ranges::find(_targetTags, tag) != _targetTags.end();
}

void GoTrapGround::OnFrame() {
  if (!_isActive || _resetTime <= 0) return;
  _sinceReset += Time::Delta();
  if (_sinceReset <= _resetTime) return;
  _sinceReset = 0;
  Start(SwitchColliderAnew()).Forget();
}

Routine GoTrapGround::SwitchColliderAnew() {
  // Off until the next frame, so that whoever stands on it enters anew and is hit again. The trap
  // may be disarmed meanwhile, hence the check afterwards.
  _collider->SetEnabled(false);
  co_await NextFrame();
  if (_isActive) _collider->SetEnabled(true);
}

}  // namespace Korvane

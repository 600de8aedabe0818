#pragma once

#include "battle/rules/collision_attacker.h"
#include "data/enums/game_enums.h"
#include "engine/physics/collider.h"
#include "master/battle_masters.h"

namespace Korvane {

// Spikes, fire and the like on the ground. It hurts the player's characters that touch it.
class GoTrapGround final : public Component, public ICollisionAttacker {
  COMPONENT(GoTrapGround, Component)
  SETTINGS((Ptr<Object>, StartEffect), (Ptr<Object>, EndEffect),  // seen while it is armed, and while not
           (Ptr<engine::Collider>, _collider))
 public:
  // For those who show and hide it themselves.
  void Initialize(const GimmickDamageTableMaster& damage, E_DamageType damageType);
  // Arm or disarm it at once: until then it is as its template has it. Whoever stays on it is hit again about
  // every `resetTime` seconds.
  void Initialize(const GimmickDamageTableMaster& damage, float resetTime);
  void Activate();
  void Deactivate();
  // It kills enemies too.
  void SetEnemyKill();

  bool IsTargetTag(engine::Tag tag) const override;
  std::shared_ptr<DamageParameter> DamageParam() const override { return _damageParam; }
  bool IsCheckEvasion() const override { return false; }

 protected:
  void OnFrame() override;

 private:
  void SetArmed(bool isArmed);
  Routine SwitchColliderAnew();

  std::shared_ptr<DamageParameter> _damageParam;
  std::vector<engine::Tag> _targetTags;
  bool _isActive = false;
  float _resetTime = 0, _sinceReset = 0;
};

}  // namespace Korvane

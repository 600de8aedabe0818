#pragma once

#include "battle/rules/collision_attacker.h"
#include "data/enums/game_enums.h"
#include "engine/physics/collider.h"

namespace Korvane {

// A collider that hurts whom it touches: a body, a chain, a beam.
class GoCollisionAttacker final : public Component, public ICollisionAttacker {
  COMPONENT(GoCollisionAttacker, Component)
  SETTINGS((E_ElementType, _elementType, E_ElementType::Neutral))  // replaces that of the attack
 public:
  void Initialize(std::shared_ptr<DamageParameter> damageParameter, int knockBackPower,
                  std::function<bool(engine::Tag)> isTargetTag);
  // What it touches and is out for.
  Stream<Ptr<engine::Collider>> OnHit();
  // Those still in it are touched anew.
  void ResetCollider();
  Ptr<engine::Collider> Collider;

  bool IsTargetTag(engine::Tag tag) const override { return _isTargetTagFunc && _isTargetTagFunc(tag); }
  std::shared_ptr<DamageParameter> DamageParam() const override { return _param; }
  int KnockBackPower() const override { return _knockbackPower; }
  float KnockBackTime() const override { return 0.1f; }
  bool IsCheckEvasion() const override { return false; }

 private:
  Routine SwitchColliderAnew();

  std::function<bool(engine::Tag)> _isTargetTagFunc;
  int _knockbackPower = 0;
  std::shared_ptr<DamageParameter> _param;
  Subject<Ptr<engine::Collider>> _subjectHit;
  Subscription _touches;
};

}  // namespace Korvane

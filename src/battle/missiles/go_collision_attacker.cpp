#include "battle/missiles/go_collision_attacker.h"

#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(GoCollisionAttacker);

void GoCollisionAttacker::Initialize(std::shared_ptr<DamageParameter> damageParameter, int knockBackPower,
                                     std::function<bool(engine::Tag)> isTargetTag) {
  _isTargetTagFunc = std::move(isTargetTag);
  _knockbackPower = knockBackPower;
  _param = std::move(damageParameter);
  if (_elementType != E_ElementType::Neutral) _param->ElementType = _elementType;
  Collider = Get<engine::Collider>();
}

Stream<Ptr<engine::Collider>> GoCollisionAttacker::OnHit() {
  if (!_touches.Active()) {
    _touches = GetOrAdd<CollisionEventHandler>().OnEnterTrigger.Subscribe(
        [this](const Ptr<engine::Collider>& other) {
          if (IsTargetTag(other->Host().Tag())) _subjectHit.Publish(other);
        });
    _touches.AddTo(*this);
  }
  return _subjectHit;
}

void GoCollisionAttacker::ResetCollider() { Start(SwitchColliderAnew()).Forget(); }

Routine GoCollisionAttacker::SwitchColliderAnew() {
  Collider->SetEnabled(false);
  co_await EndOfFrame();
  Collider->SetEnabled(true);
}

}  // namespace Korvane

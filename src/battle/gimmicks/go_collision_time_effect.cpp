/*
 * Applies a time effect to active characters with a fitting tag when they enter the collider, and
 * can switch that collider off and on to make them enter again.
 */
#include "battle/gimmicks/go_collision_time_effect.h"

#include "battle/characters/go_character_base.h"
#include "battle/rules/collision_event_handler.h"

namespace Korvane {

REGISTER_COMPONENT(GoCollisionTimeEffect);

void GoCollisionTimeEffect::Initialize(Shared<DataTimeEffect> dataTimeEffect,
                                       std::function<bool(engine::Tag)> isTargetTag) {
  _collisionEventHandler = GetOrAdd<CollisionEventHandler>();
  _touches.Dispose();
  // The effect and the tag test are captured by value, so they last as long as the subscription.
  _touches = _collisionEventHandler->OnEnterTrigger.Subscribe(
      [dataTimeEffect, isTargetTag](const Ptr<Collider>& other) {
        auto* character = other->Host().Get<GoCharacterBase>();
        if (character && isTargetTag(other->Host().Tag()) && character->IsActive())
          character->ApplyTimeEffect(dataTimeEffect);
      });
  _touches.AddTo(*this);
}

Routine GoCollisionTimeEffect::SwitchColliderAnew() {
  _collisionEventHandler->Deactivate();
  // Keeps the collider off until the frame ends, instead of switching it off and on in one go.
  co_await EndOfFrame();
  _collisionEventHandler->Activate();
}

}  // namespace Korvane

/*
 * Publishes OnEnter at each entry of a collider tagged Player, once Initialize has subscribed to
 * the handler, which it adds if none is set; it also holds an animation, if any, at its start.
 */
#include "battle/gimmicks/go_goal.h"

#include "battle/rules/collision_event_handler.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(GoGoal);

void GoGoal::Initialize() {
  if (!_collisionEventHandler) _collisionEventHandler = GetOrAdd<CollisionEventHandler>();
  _collisionEventHandler->OnEnterTrigger
      .Subscribe([this](const Ptr<Collider>& other) {
        if (other->Host().Tag() == Tag::Player) OnEnter.Publish(*this);
      })
      .AddTo(*this);
  auto* animation = Get<AnimationClipPlayer>();
  if (!animation) return;
  animation->Pause();
  animation->SetNormalizedTime(0);
}

}  // namespace Korvane

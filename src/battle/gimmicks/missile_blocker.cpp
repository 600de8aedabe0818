/*
 * Destroys missiles aimed at the character's tag when they enter the trigger, counts them, and
 * publishes OnBroken once the count reaches the limit.
 */
#include "battle/gimmicks/missile_blocker.h"

#include "battle/characters/go_character_base.h"
#include "battle/missiles/go_missile_base.h"
#include "battle/rules/collision_event_handler.h"

namespace Korvane {

REGISTER_COMPONENT(MissileBlocker);

void MissileBlocker::Initialize(GoCharacterBase& character, int blockCount) {
  _collisionCount = 0;
  _touches.Dispose();
  auto touches = GetOrAdd<CollisionEventHandler>().OnEnterTrigger;
  // The tag is read once, here, so a later change of the character's tag does not count.
  _touches = touches.Subscribe([this, blockCount, tag = character.Host().Tag()](const Ptr<Collider>& other) {
    if (other->Host().Layer() != Layer::Missile) return;
    auto* missile = other->Host().Get<GoMissileBase>();
    if (!missile || !missile->IsTargetTag(tag) || missile->Master().IgnoreMissileBlocker == 1) return;
    ++_collisionCount;
    missile->ForceDestroy(false);
    // With a `blockCount` of 2 the second missile is still destroyed before the subscription ends
    // and OnBroken goes out.
    if (blockCount == 0 || _collisionCount < blockCount) return;
    _touches.Dispose();
    OnBroken.Publish(*this);
  });
  _touches.AddTo(*this);
}

}  // namespace Korvane

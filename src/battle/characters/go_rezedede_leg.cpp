/*
 * Strikes on activation: the collider starts off, and the attack event switches it on for 0.1
 * seconds, so the leg touches only then.
 */
#include "battle/characters/go_rezedede_leg.h"

#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(GoRezededeLeg);

void GoRezededeLeg::OnActivated() {
  _collider->SetEnabled(false);
  _animator->SetTrigger(_trigger);
}

Routine GoRezededeLeg::CoCollision() {
  _collider->SetEnabled(true);
  co_await Delay(0.1);
  _collider->SetEnabled(false);
}

}  // namespace Korvane

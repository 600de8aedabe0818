#pragma once

#include "engine/anim/animator.h"
#include "engine/physics/collider.h"
#include "framework/framework.h"

namespace Korvane {

// A leg of a boss: it strikes when it is shown, and touches only in the moment of the strike.
class GoRezededeLeg final : public Component {
  COMPONENT(GoRezededeLeg, Component)
  SETTINGS((Ptr<Animator>, _animator), (Ptr<engine::Collider>, _collider), (std::string, _trigger, "Attack1"))
  OPERATIONS(OnAttackEvent)
 public:
  void OnAttackEvent() { Start(CoCollision()).Forget(); }

 protected:
  void OnActivated() override;

 private:
  Routine CoCollision();
};

}  // namespace Korvane

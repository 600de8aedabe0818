#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class CollisionEventHandler;
class DataTimeEffect;

// Puts a time effect on everyone who comes into its collider.
class GoCollisionTimeEffect final : public Component {
  COMPONENT(GoCollisionTimeEffect, Component)
 public:
  void Initialize(Shared<DataTimeEffect> dataTimeEffect, std::function<bool(engine::Tag)> isTargetTag);
  // Those still inside come in anew.
  void ResetCollider() { Start(SwitchColliderAnew()).Forget(); }

 private:
  Routine SwitchColliderAnew();

  Ptr<CollisionEventHandler> _collisionEventHandler;
  Subscription _touches;
};

}  // namespace Korvane

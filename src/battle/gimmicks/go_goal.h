#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class CollisionEventHandler;

// The place to reach in some rooms.
class GoGoal final : public Component {
  COMPONENT(GoGoal, Component)
  SETTINGS((Ptr<CollisionEventHandler>, _collisionEventHandler))
 public:
  Subject<Ptr<GoGoal>> OnEnter;

  void Initialize();
};

}  // namespace Korvane

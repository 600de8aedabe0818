#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class CollisionEventHandler;
class GoCharacterEnemy;

// A part that a boss throws away. Touched by the player it flies back and hurts the boss; left alone it heals
// it.
class GoBronzeGearParts final : public Component {
  COMPONENT(GoBronzeGearParts, Component)
  SETTINGS((Ptr<CollisionEventHandler>, _collisionEventHandler))
 public:
  // The damage is in ‰ of the boss's hit points.
  void Initialize(glm::vec3 targetPos, GoCharacterEnemy& parent, int damage);
  Task<> MoveAttack(int damage);
  // By a share of all its hit points.
  Task<> MoveHeal(float rate);

  bool IsMove = false;  // flies back
  bool IsComplete = false;

 private:
  // False where it flies back already, or the boss is gone.
  Task<bool> FlyBack(float moveSpeed);

  Ptr<GoCharacterEnemy> _parent;
  Subscription _flight, _touches;
};

}  // namespace Korvane

#pragma once

#include "engine/object/object.h"

namespace engine {

struct FrozenAxes {
  FIELDS((bool, x), (bool, y), (bool, z))
  glm::vec3 Free() const { return {x ? 0 : 1, y ? 0 : 1, z ? 0 : 1}; }
};

// Moves its object by its velocity in each physics step and keeps it out of solid colliders. There is no
// gravity, and nothing turns by itself. Solids push each other apart along the ground.
class RigidBody final : public Component {
  COMPONENT(RigidBody, Component)
  SETTINGS((glm::vec3, velocity, 0.0f),  // units a second
           (float, mass, 1.0f),          // of two that push each other the lighter gives way more
           (float, damping, 10.0f),      // the rate a second at which its speed falls, after it has moved
           (FrozenAxes, frozen), (bool, isKinematic))
 public:
  // A kinematic body is moved only by code, and pushes others without giving way. Becoming one stops it.
  void SetKinematic(bool kinematic);
  // A blow, whatever its mass.
  void AddVelocity(glm::vec3 change) { velocity += change; }

 protected:
  void OnActivated() override;
  void OnDeactivated() override;
};

}  // namespace engine

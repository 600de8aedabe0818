#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Moves on and on.
class Movement : public Component {
  COMPONENT(Movement, Component)
  SETTINGS((glm::vec3, movementVector))  // units that it moves each second
 protected:
  void OnFrame() override;
};

// Looks the same way however its parent turns.
class IgnoreParentRotation : public Component {
  COMPONENT(IgnoreParentRotation, Component)
  SETTINGS((glm::vec3, _targetDirection, 0.0f, 0.0f, 1.0f))
 public:
  void SetDirection(glm::vec3 direction) { _targetDirection = direction; }

 protected:
  void OnLateFrame() override;
};

}  // namespace Korvane

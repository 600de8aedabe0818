#pragma once

#include "engine/object/object.h"

namespace engine {

// Fades everything at and below its object, and may take it away from touches.
class CanvasGroup : public Component {
  COMPONENT(CanvasGroup, Component)
  SETTINGS((float, alpha, 1.0f), (bool, interactable, true),  // false: controls in it don't react
           (bool, blocksRaycasts, true),                      // false: touches pass through
           (bool, ignoreParentGroups))
 public:
  // What the groups at and above an element come to.
  struct Effect {
    float alpha = 1;
    bool interactable = true;
    bool blocksRaycasts = true;
  };
  static Effect On(const Object& element);
  Effect Within(Effect outer) const;
};

}  // namespace engine

#pragma once

#include "engine/ui/rectangle.h"

namespace engine {

// What is below its object shows, and takes touches, only inside its rectangle.
class RectMask : public Component {
  COMPONENT(RectMask, Component)
  SETTINGS((glm::vec4, padding, 0.0f))  // left, bottom, right, top: inwards
 public:
  Box LocalBox() const;
  bool Contains(glm::vec3 worldPoint) const;
};

// The same, cut to the shape of the graphic on its object: a round portrait, say. It costs far more than a
// RectMask.
class ShapeMask : public RectMask {
  COMPONENT(ShapeMask, RectMask)
  SETTINGS((bool, showsGraphic, true))
};

}  // namespace engine

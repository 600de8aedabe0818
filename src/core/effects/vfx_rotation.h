#pragma once

#include "engine/anim/curve.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Turns an effect, once each time it is shown or over and over.
class VfxRotation : public Component {
  COMPONENT(VfxRotation, Component)
  SETTINGS((glm::vec3, _targetRotation, 0.0f),          // degrees
           (float, _duration, -1.0f),                   // of a turn; 0 for once, below 0 for never
           (Curve, _curve, Curve::Linear(0, 0, 1, 1)),  // of each turn
           (bool, _randomRotation),                     // between these, in place of the one above
           (glm::vec3, _randomMin, 0.0f), (glm::vec3, _randomMax, 0.0f))
 protected:
  void OnCreated() override { RotateLoop().Forget(); }
  void OnActivated() override;

 private:
  Task<> RotateLoop();
  glm::vec3 NextAngles() const;
};

}  // namespace Korvane

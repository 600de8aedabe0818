#pragma once

#include "engine/draw/material.h"
#include "engine/figures/skeleton_graphic.h"
#include "framework/framework.h"

namespace Korvane {

// Lays a colour over a figure of the interface, and lets it come or fade.
class SpineMaterialController : public Component {
  COMPONENT(SpineMaterialController, Component)
  SETTINGS((Ptr<Object>, targetSpine),                   // the figure is at or below it
           (Color, fillColor), (float, duration, 1.0f),  // seconds
           (glm::vec2, phase, 1.0f, 0.0f))  // how much of the colour shows at the start, and at the end
  OPERATIONS(StartPhase)
 public:
  void StartPhase();

 private:
  // Null where there is no figure.
  std::shared_ptr<Material> SetEffect();
  Routine Fill(std::shared_ptr<Material> material);
};

}  // namespace Korvane

#pragma once

#include "engine/ui/graphic.h"
#include "framework/framework.h"

namespace Korvane {

// Fog over the whole screen.
class FogCanvas final : public Component {
  COMPONENT(FogCanvas, Component)
  SETTINGS((Ptr<Graphic>, _fogImage))
 public:
  // From 0 to 1.
  void SetIntensity(float intensity);
};

}  // namespace Korvane

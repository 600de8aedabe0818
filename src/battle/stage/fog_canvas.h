#pragma once

#include "engine/ui/graphic.h"
#include "framework/framework.h"

namespace Korvane {

// Fog over the whole screen. The middle of its picture, which is clear, stays over the controlled hero.
class FogCanvas final : public Component {
  COMPONENT(FogCanvas, Component)
  SETTINGS((Ptr<Graphic>, _fogImage))
 public:
  // From 0 to 1.
  void SetIntensity(float intensity);

 protected:
  void OnLateFrame() override;
};

}  // namespace Korvane

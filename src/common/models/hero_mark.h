#pragma once

#include "engine/draw/visual.h"

namespace Korvane {

// The brightest thing on any ground: a light and a ring around the controlled hero, in its object's x-y
// plane.
class HeroMark final : public engine::WorldVisual {
  COMPONENT(HeroMark, engine::WorldVisual)
 public:
  HeroMark() { sortingOrder = -90; }
  void Draw(engine::Painter& painter) override;
};

}  // namespace Korvane

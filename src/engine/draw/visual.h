#pragma once

#include "engine/object/object.h"

namespace engine {

class Painter;

// Something that is seen.
class Visual : public Component {
  COMPONENT(Visual, Component)
 public:
  // In its object's own coordinates.
  virtual void Draw(Painter& painter) = 0;
};

// One that is seen by the cameras that show its layer, or by the canvas it is below. Those of a higher
// `sortingOrder` cover the others, equal ones the farther ones.
class WorldVisual : public Visual {
  COMPONENT(WorldVisual, Visual)
  SETTINGS((int, sortingOrder))
 public:
  // All active ones, those of canvases too.
  static const std::vector<WorldVisual*>& Active();
  bool IsInCanvas() const;

 protected:
  void OnActivated() override;
  void OnDeactivated() override;
};

}  // namespace engine

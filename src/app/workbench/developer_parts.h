#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// For developers: A slows the game down, S speeds it up, D gives it back its pace.
class TimeController : public Component {
  COMPONENT(TimeController, Component)
  SETTINGS((float, difference, 0.01f))  // of the time scale, for each frame that a key is held
 protected:
  void OnFrame() override;
};

// Only marks its object.
class UIRaycastDrawer : public Component {
  COMPONENT(UIRaycastDrawer, Component)
};

// Only marks its object.
class FpsDisplay : public Component {
  COMPONENT(FpsDisplay, Component)
};

}  // namespace Korvane

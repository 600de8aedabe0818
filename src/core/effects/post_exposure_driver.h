#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Brightens or darkens what the camera sees, by powers of two. Clips change it.
class PostExposureDriver : public Component {
  COMPONENT(PostExposureDriver, Component)
  SETTINGS((float, exposure))
 protected:
  void OnFrame() override;
};

}  // namespace Korvane

#pragma once

#include "engine/ui/graphic.h"
#include "framework/framework.h"

namespace Korvane {

// Takes touches and shows nothing.
class UIRaycast : public TouchArea {
  COMPONENT(UIRaycast, TouchArea)
};

}  // namespace Korvane

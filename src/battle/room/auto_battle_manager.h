#pragma once

#include "engine/core/stream.h"
#include "framework/framework.h"

namespace Korvane {

// Whether the heroes fight by themselves. The player's choice is kept on the device.
class AutoBattleManager {
 public:
  Property<bool> isOn{false};

  // When all who follow it are there.
  void Initialize();
  void Toggle();
};

}  // namespace Korvane

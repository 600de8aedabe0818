#pragma once

#include <glm/vec2.hpp>

#include "data/enums/game_enums.h"

namespace Korvane {

// The player's choice between looks and battery. Battles have settings of their own.
struct PerformanceController {
  static void UpdatePerformance(PerformanceType type);
  static void UpdatePerformanceForBattle(PerformanceType type);
  static void RenderScale(float scale);
};

// Draws in fewer pixels than the device has, in the same shape.
struct ScreenResolutionController {
  static constexpr float HighResolutionHeight = 1920;
  static constexpr float MiddleResolutionHeight = 1440;
  static constexpr float LowResolutionHeight = 1080;

  static void UpdateResolution(ResolutionType type);
  static void UpdateResolutionFromHeight(float newHeight);
  static void SetDefaultResolution();
  static glm::ivec2 GetDefaultResolution();
};

}  // namespace Korvane

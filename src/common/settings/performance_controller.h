#pragma once

#include <glm/vec2.hpp>

#include "data/enums/game_enums.h"
#include "engine/ui/rectangle.h"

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

  // Applies the saved choice; a device that is taller than the highest resolution gets that one.
  static void Initialize();
  static void UpdateResolution(ResolutionType type);
  static void UpdateResolutionFromHeight(float newHeight);
  static void SetDefaultResolution();
  static glm::ivec2 GetDefaultResolution();

  // In the device's own pixels, from its upper left corner.
  struct ScreenRect {
    glm::vec2 Position, Size;
  };
  static ScreenRect ToScreenRect(const engine::Rectangle& element);
};

}  // namespace Korvane

/*
 * Applies the player's performance and resolution options to the engine. Outside battle the render
 * scale is full and only the frame rate depends on the option; in battle the scale comes from the
 * global config and the time step follows the frame rate. Resolutions are derived from the display
 * size, which is read once and also serves to convert interface elements into display pixels.
 */
#include "common/settings/performance_controller.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"
#include "master/config_masters.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

void PerformanceController::UpdatePerformance(PerformanceType type) {
  RenderScale(1);
  Time::SetFrameRate(type == PerformanceType::BatterySave ? 48 : 60);
  Time::SetStepLength(0.02f);
  LogTrace(">> PerformanceSetting : {}", EnumName(type));
}

void PerformanceController::UpdatePerformanceForBattle(PerformanceType type) {
  // A type outside these three leaves the render scale as it was.
  switch (type) {
    case PerformanceType::BatterySave:
      RenderScale(GlobalConfigMaster::GetFloat("RenderScaleLow", 0.5f));
      break;
    case PerformanceType::Default:
      RenderScale(GlobalConfigMaster::GetFloat("RenderScaleNormal", 0.75f));
      break;
    case PerformanceType::Quality:
      RenderScale(GlobalConfigMaster::GetFloat("RenderScaleHigh", 1));
      break;
  }
  int frameRate = type == PerformanceType::BatterySave ? 48 : 60;
  Time::SetFrameRate(frameRate);
  // One step for each frame: about 0.0208 s at 48 frames and 0.0167 s at 60.
  Time::SetStepLength(1.0f / static_cast<float>(frameRate));
  LogTrace(">> Battle PerformanceSetting : {}", EnumName(type));
}

void PerformanceController::RenderScale(float scale) { Screen::SetRenderScale(scale); }

glm::ivec2 ScreenResolutionController::GetDefaultResolution() {
  // Fixed at the first call, so that later changes of the screen size don't alter the aspect ratio
  // used here.
  static const glm::ivec2 ownSize = Screen::DisplaySize();
  return ownSize;
}

void ScreenResolutionController::Initialize() {
  // A reference: the assignment below changes the option itself. On a display taller than the high
  // resolution, High replaces whatever the player had chosen.
  int& chosen = OptionSaveData::Instance().ResolutionTypeIndex;
  if (static_cast<float>(GetDefaultResolution().y) > HighResolutionHeight)
    chosen = static_cast<int>(ResolutionType::High);
  UpdateResolution(ResolutionType(chosen));
}

void ScreenResolutionController::UpdateResolution(ResolutionType type) {
  UpdateResolutionFromHeight(type == ResolutionType::High     ? HighResolutionHeight
                             : type == ResolutionType::Middle ? MiddleResolutionHeight
                                                              : LowResolutionHeight);
}

void ScreenResolutionController::UpdateResolutionFromHeight(float newHeight) {
  glm::vec2 own(GetDefaultResolution());
  // Keeps the display's aspect ratio: 1920 by 1080 with a new height of 720 gives 1280 by 720.
  // Fractions of a pixel are cut off.
  glm::ivec2 size(own.x / own.y * newHeight, newHeight);
  Screen::SetSize(size);
  LogTrace("Screen Resolution w : {}, h : {}", size.x, size.y);
}

void ScreenResolutionController::SetDefaultResolution() { Screen::SetSize(GetDefaultResolution()); }

ScreenResolutionController::ScreenRect ScreenResolutionController::ToScreenRect(const Rectangle& element) {
  auto corners = element.WorldCorners();
  glm::vec3 upperLeft = corners[1], lowerRight = corners[3];
  // Corners on a screen-space canvas are used as they are; others must first pass through the
  // canvas's camera.
  if (auto* canvas = Canvas::Of(element.Host()); canvas && canvas->space != CanvasSpace::Screen) {
    if (canvas->camera) {
      upperLeft = canvas->camera->WorldToScreen(upperLeft);
      lowerRight = canvas->camera->WorldToScreen(lowerRight);
    } else {
      LogTrace("No camera found. Fall back to ScreenSpaceOverlay mode.");
    }
  }
  // Turns screen pixels into display pixels and counts y from the top. With a display 1920 wide
  // and a screen of 1280 by 720 the scale is 1.5, so an upper edge at y = 700 ends up at (720 -
  // 700) * 1.5 = 30.
  float scale = static_cast<float>(GetDefaultResolution().x) / Screen::Size().x;
  return {.Position = scale * glm::vec2(upperLeft.x, Screen::Size().y - upperLeft.y),
          .Size = scale * glm::vec2(lowerRight.x - upperLeft.x, upperLeft.y - lowerRight.y)};
}

}  // namespace Korvane

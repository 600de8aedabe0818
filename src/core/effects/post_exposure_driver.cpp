/*
 * Lays white over the camera's picture for positive exposure, black otherwise.
 */
#include "core/effects/post_exposure_driver.h"

#include "engine/draw/camera.h"

namespace Korvane {

REGISTER_COMPONENT(PostExposureDriver);

void PostExposureDriver::OnFrame() {
  auto* camera = Get<Camera>() ? Get<Camera>() : Camera::Main();
  if (!camera) return;
  float light = exposure > 0 ? 1.0f : 0.0f;
  // Exposure -1 gives black at 0.5, 2 gives white at 0.75, and 0 gives no strength.
  camera->filter = Color{light, light, light, 1 - std::exp2(-std::abs(exposure))};
}

}  // namespace Korvane

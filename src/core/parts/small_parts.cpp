/*
 * Registers the small components and gives four of them their work for each frame: moving the
 * host, holding its direction, tinting the camera and changing the game's pace.
 */
#include "core/parts/small_parts.h"

#include "engine/core/loop.h"
#include "engine/draw/camera.h"
#include "engine/input/input.h"

namespace Korvane {

REGISTER_COMPONENT(Movement);
REGISTER_COMPONENT(IgnoreParentRotation);
REGISTER_COMPONENT(PostExposureDriver);
REGISTER_COMPONENT(TimeController);
REGISTER_COMPONENT(PlainComponent);
REGISTER_COMPONENT(UIRaycastDrawer);
REGISTER_COMPONENT(FpsDisplay);

void Movement::OnFrame() { Host().SetPosition(Host().Position() + movementVector * Time::Delta()); }

void IgnoreParentRotation::OnLateFrame() { Host().LookAt(Host().Position() + _targetDirection); }

void PostExposureDriver::OnFrame() {
  auto* camera = Get<Camera>() ? Get<Camera>() : Camera::Main();
  if (!camera) return;
  float light = exposure > 0 ? 1.0f : 0.0f;
  // Exposure 1 gives white with alpha 1 - 1/2 = 0.5, -2 gives black with 0.75, and 0 gives alpha
  // 0.
  camera->filter = Color{light, light, light, 1 - std::exp2(-std::abs(exposure))};
}

void TimeController::OnFrame() {
  // Stops at zero, so the scale can't turn negative.
  if (Input::Held(Key::A)) Time::SetScale(std::max(Time::Scale() - difference, 0.0f));
  if (Input::Held(Key::S)) Time::SetScale(Time::Scale() + difference);
  if (Input::Held(Key::D)) Time::SetScale(1);
}

}  // namespace Korvane

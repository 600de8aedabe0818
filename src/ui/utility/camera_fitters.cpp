/*
 * Sets a camera's position once, at creation, by the screen's height for a width of 9.
 */
#include "ui/utility/camera_fitters.h"

#include "engine/draw/screen.h"

namespace Korvane {

REGISTER_COMPONENT(CameraOrthgraphicSize);
REGISTER_COMPONENT(CameraResolution);

void CameraResolution::OnCreated() {
  float height = Screen::Size().y * 9 / Screen::Size().x;
  if (!_camera || std::abs(height - 16) <= 0.001f) return;
  // The last entry that fits wins, so entries must rise in HeightRate. A screen of 1080 by 2400
  // gives 20.
  const ResolutionOffset* fitting = nullptr;
  for (auto& entry : _resolutionOffsets)
    if (entry.HeightRate <= height) fitting = &entry;
  if (fitting) _camera->Host().SetPosition(fitting->Offset);
}

}  // namespace Korvane

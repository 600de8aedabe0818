#pragma once

#include "engine/draw/virtual_camera.h"
#include "framework/framework.h"

namespace Korvane {

// Keeps the view on its object within the room, a little ahead of whom it follows. The room must stand when
// it is switched on.
class VirtualCameraScreenLimit final : public Component {
  COMPONENT(VirtualCameraScreenLimit, Component)
  SETTINGS((float, _xPositionOffset), (float, _zPositionOffset),  // more room at the sides and at the ends
           (float, _viewHeightDistance),                          // of the ground that it shows
           (float, _distanceByAngle))                             // by which it stands behind its target
 public:
  glm::vec3 GetCameraPosition(const Object& followTarget, float orthographicSize) const;

 protected:
  void OnActivated() override;

 private:
  float _minZ = 0, _maxZ = 0, _left = 0, _right = 0;
};

}  // namespace Korvane

#pragma once

#include "engine/draw/camera.h"
#include "framework/framework.h"

namespace Korvane {

class CameraOrthgraphicSize : public Component {
  COMPONENT(CameraOrthgraphicSize, Component)
  SETTINGS((Ptr<Camera>, _camera))
  OPERATIONS(ResetSize)
 public:
  void ResetSize() {
    if (_camera) _camera->size = 10;
  }
};

// Moves a camera on screens that are not as the design has them, 9 to 16.
class CameraResolution : public Component {
 public:
  struct ResolutionOffset {
    FIELDS((float, HeightRate),  // from this height on, for a width of 9, up to that of the next
           (glm::vec3, Offset, 0.0f))
  };
  COMPONENT(CameraResolution, Component)
  SETTINGS((Ptr<Camera>, _camera), (std::vector<CameraResolution::ResolutionOffset>, _resolutionOffsets))
 protected:
  void OnCreated() override;
};

}  // namespace Korvane

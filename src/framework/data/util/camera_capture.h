#pragma once

#include "engine/draw/camera.h"
#include "engine/ui/canvas.h"
#include "framework/framework.h"

namespace Tarsel {

// Photographs the scene without its interface, with cameras of its own that are inactive otherwise.
class CameraCapture : public Component {
  COMPONENT(CameraCapture, Component)
  // The first that is no overlay takes the picture, with the overlays over it.
  SETTINGS((std::vector<Ptr<Camera>>, _renderCameras), (Ptr<Canvas>, _uiCanvas))
 public:
  // At the end of the frame, in a part of the screen's size, with cameras that see so much.
  Task<std::shared_ptr<Texture>> CaptureAsync(float downScale, int size);
  const std::shared_ptr<Texture>& CapturedTexture() const { return _capturedTexture; }

 private:
  Routine TakeScreenShot(int width, int height, int size);

  std::shared_ptr<Texture> _capturedTexture;
};

}  // namespace Tarsel

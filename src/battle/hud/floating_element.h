#pragma once

#include "engine/draw/camera.h"
#include "framework/framework.h"

namespace Korvane {

// Keeps an element of the interface over something in the world.
class FloatingElementByUICamera {
 public:
  // With `checkOut` it stays on the screen.
  FloatingElementByUICamera(Camera* worldCamera, Camera* uiCamera, Object* target, Object* self,
                            bool checkOut);
  ~FloatingElementByUICamera() { Stop(); }
  FloatingElementByUICamera(const FloatingElementByUICamera&) = delete;

  void Floating();
  void Stop() { _update.Dispose(); }
  // Keeps it on the screen from now on.
  void AdjustPositionByCameraViewPort() { _checkOut = true; }

 private:
  void Follow();

  Ptr<Camera> _worldCamera, _uiCamera;
  Ptr<Object> _target, _self;
  bool _checkOut;
  Subscription _update;
};

}  // namespace Korvane

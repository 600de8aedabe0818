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
  // Keeps the element on the screen from now on.
  void AdjustPositionByCameraViewPort() { _checkOut = true; }
  // That rectangle takes the place of the screen's edges; null gives them back.
  void KeepWithin(Object* area) { _area = area; }

  // With the battle's cameras, and begins at once. Null without a battle.
  static std::shared_ptr<FloatingElementByUICamera> Over(Object* target, Object& self);
  // Where the element belongs to be over a point of the world.
  static glm::vec3 PlaceOver(const Object& element, const Camera& worldCamera, glm::vec3 point);

 private:
  void Follow();

  Ptr<Camera> _worldCamera, _uiCamera;
  Ptr<Object> _target, _self, _area;
  bool _checkOut;
  Subscription _update;
};

// Makes a camera see what another one sees.
class AutoCameraByTargetCamera : public Component {
  COMPONENT(AutoCameraByTargetCamera, Component)
  SETTINGS((Ptr<Camera>, _myCamera), (Ptr<Camera>, _targetCamera), (bool, UpdatePosition, true),
           (bool, UpdateRotation, true), (bool, UpdateSize, true))
 protected:
  void OnLateFrame() override;
};

}  // namespace Korvane

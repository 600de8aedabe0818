#pragma once

#include "engine/draw/camera.h"
#include "framework/framework.h"

namespace Korvane {

// The view of a battle. It follows the controlled hero.
class BattleCamera : public Component {
  COMPONENT(BattleCamera, Component)
  SETTINGS((Ptr<engine::Camera>, _camera), (Ptr<Object>, _effectRoot))
 public:
  engine::Camera* Camera() const { return _camera.Get(); }
  // Of effects that are before the camera.
  Object* EffectRoot() const { return _effectRoot.Get(); }

  void Shake(float time, float power);
  bool IsShaking() const { return _remainShakeTime > 0; }
  // Goes by itself after three seconds, unless the caller returns it to the pool of effects.
  Task<Ptr<Object>> CameraEffectAsync(std::string effect, bool isSpecificReturnTime);
  void SetMainOrthoSize(float cameraSize, float blendTime);
  // Another view, of one thing.
  void EventCameraOn(Object& target);
  void EventCameraOff();
  void BoundOffCameraOn();
  void BoundOffCameraOff();

 private:
  float _remainShakeTime = 0;
};

}  // namespace Korvane

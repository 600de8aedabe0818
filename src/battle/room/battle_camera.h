#pragma once

#include "engine/anim/tween.h"
#include "engine/draw/virtual_camera.h"
#include "framework/framework.h"

namespace Korvane {

// The view of a battle: from above, at a slant, it follows the controlled hero and shows little of what lies
// beyond the room. Sizes are for a screen of 9 : 16; on narrower ones it shows as much of the width, also when
// the window changes its shape in the middle of a room.
class BattleCamera : public Component {
  COMPONENT(BattleCamera, Component)
  SETTINGS((Ptr<Object>, _mainCameraRoot),  // goes after the hero, with the main view below it
           (Ptr<engine::Camera>, _camera), (Ptr<Object>, _effectRoot), (Ptr<VirtualCamera>, _main),
           (Ptr<VirtualCamera>, _focus), (Ptr<VirtualCamera>, _event), (Ptr<VirtualCamera>, _bossAppear),
           (Ptr<VirtualCamera>, _boundOff), (Ptr<engine::Camera>, _effectCamera))
 public:
  static constexpr float FollowSpeed = 50;
  static constexpr float Distance = 50;                               // from what it looks at, as a rule
  static constexpr glm::vec3 Backwards{0, 0.9396926f, -0.34202015f};  // from the ground to the camera

  // Views with a VirtualCameraScreenLimit look ahead of their target.
  bool SideAdjustForTarget = true;

  void Initialize(float cameraSize, float cameraDistance, float focusOrthoSize, bool onlyDistance);
  Ptr<engine::Camera> Camera() const { return _camera; }
  // Of effects that are before the camera.
  Object* EffectRoot() const { return _effectRoot.Get(); }

  // At once when it starts, else as fast as that.
  void Follow(Object& target, bool isStart, float speed = FollowSpeed);
  void TagSkillTargetCameraWorkIn(Object& target) { Follow(target, true, 2 * FollowSpeed); }
  void TagSkillTargetCameraWorkOut(Object& target) { TagSkillTargetCameraWorkIn(target); }
  // The point at that height that is seen at the same place.
  static glm::vec3 GetFakePositionByHeight(glm::vec3 pos, float targetHeight);
  float CameraDistance(glm::vec3 target) const { return glm::distance(_focus->Host().Position(), target); }
  void SetMainOrthoSize(float cameraSize, float blendTime);
  float GetMainOrthoSize() const { return _main->size; }

  void Shake(float time, float power);
  bool IsShaking() const { return _remainShakeTime > 0; }
  // Goes by itself after three seconds, unless the caller returns it to the pool of effects.
  Task<Ptr<Object>> CameraEffectAsync(std::string effect, bool isSpecificReturnTime);
  // Colours of another world, until all who have asked for them have taken that back.
  void SetPostLut(bool enable);

  // ── Other views ──
  // Nearer to the hero.
  void FocusOn() { _focus->Host().SetActive(true); }
  void FocusOff();
  void FocusOnWithOrthoSize(float orthoSize);
  void FocusOffWithBlendTime(float blendTime);
  void FocusOffQuick();
  // Seconds from one view to the next.
  void SetBlendTime(float blendTime);
  void ForceSetFocusPosition(glm::vec3 position) { _focus->Host().SetPosition(position); }
  void EventCameraOn(Object& target);
  void EventCameraOff() { _event->Host().SetActive(false); }
  // The middle of the room, as far in as the target is.
  void BossAppearCameraOn(Object& target);
  void BossAppearCameraOff() { _bossAppear->Host().SetActive(false); }
  // Where the hero is, also outside the room.
  void BoundOffCameraOn();
  void BoundOffCameraOff() { _boundOff->Host().SetActive(false); }

 private:
  struct Limits {
    float MinZ = 0, MaxZ = 0, Left = 0, Right = 0;
  };
  float ResultRate() const;
  void FitScreen();
  void SetFocusOrthoSize(float size);
  glm::vec3 Solve(glm::vec3 target, float size, float depth) const;
  void Step(float speed);

  Ptr<Object> _followTarget;
  Limits _limits;  // of what may be seen
  Subscription _following;
  Tween _shake;
  float _cameraDistance = Distance;
  float _cameraWidthSize = 0;  // half of what the main view shows
  float _baseCameraSize = 11, _defaultFocusOrthoSize = 8;
  float _cameraSize = 11, _focusOrthoSize = 8;  // at present
  float _screenRate = 0.5625f;                  // width by height of the screen that they are fitted to
  int _lutCount = 0;
  bool _isFocusApart = false;  // the focus has another size than usual
  float _remainShakeTime = 0;
};

}  // namespace Korvane

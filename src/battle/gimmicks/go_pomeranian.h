#pragma once

#include "battle/rules/battle_field_object.h"
#include "engine/anim/animator.h"
#include "engine/anim/tween.h"

namespace engine {
class SoundSource;
}

namespace Korvane {

// A dog that runs about in a special room until somebody touches it.
class GoPomeranian final : public BattleFieldObject {
  COMPONENT(GoPomeranian, BattleFieldObject)
  SETTINGS((Ptr<Animator>, _animator), (Ptr<Object>, _rootObject), (Ptr<Object>, _targetObject),  // its body
           (Ptr<Korvane::CollisionEventHandler>, _eventHandler))
 public:
  Subject<Ptr<engine::Collider>> OnEnter;  // the player has touched it

  void Initialize();
  // Stops and turns to the hero.
  void PlayIdle();
  Task<> ResumeWalkingAsync();
  void ResumeWalking() { ResumeWalkingAsync().Forget(); }
  // Leaves for good.
  Task<> HideAsync();
  void Hide() { HideAsync().Forget(); }
  Ptr<Object> GetCameraTargetTransform() const { return _rootObject; }

 private:
  Task<> StartWalking();
  void Run(bool isRunning);
  void Bark();
  void AdjustBark(SoundSource* source);

  Ptr<Object> _meetingPlace;  // where it comes by in each round
  glm::vec3 _walkingRotation{0};
  bool showDust = false;
  Tween walkingTween;
  Subscription _audioDispose;
};

}  // namespace Korvane

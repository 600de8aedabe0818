#pragma once

#include "engine/physics/collider.h"
#include "framework/framework.h"

namespace Korvane {

class CollisionEventHandler;

// The way out of a map's last room. It opens a moment after it is made.
class GoPortal final : public Component {
  COMPONENT(GoPortal, Component)
  SETTINGS((Ptr<CollisionEventHandler>, _eventHandler), (Ptr<Object>, _loopEffect), (Ptr<Object>, _endEffect))
  OPERATIONS(LockForAMoment)
 public:
  Subject<Ptr<engine::Collider>> OnEnter;  // once

  void ActivateEndEffect() {
    if (_endEffect) _endEffect->SetActive(true);
  }
  // Nobody is noticed any more.
  void Hide();
  // For two frames.
  void LockForAMoment() { Start(CoUnLockCollision()).Forget(); }

 protected:
  void OnCreated() override;

 private:
  Task<> InitializeAsync();
  Routine CoUnLockCollision();

  bool _isLockForEnableTiming = false;
  bool _isEnterTriggered = false;
};

}  // namespace Korvane

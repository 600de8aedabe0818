#pragma once

#include "data/enums/game_enums.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Tarsel {
class AnimationClipPlayer;
}

namespace Korvane {

class CollisionEventHandler;
class FieldIndicator;

// The way into the next room. Its looks tell what is behind it.
class GoDoor final : public Component {
  COMPONENT(GoDoor, Component)
  SETTINGS((Ptr<CollisionEventHandler>, _collisionEventHandler), (Ptr<Object>, _doorEffectNormal),
           (Ptr<Object>, _doorEffectBoss), (Ptr<Object>, _doorEffectLastBoss),
           (Ptr<Object>, _indicatorTarget))
 public:
  // Again in each step, as long as the hero stands in it.
  Subject<E_Direction4> OnEnter;

  Task<> Initialize(E_Direction4 direction, bool isBossRoom, bool isLastRoom);
  void ConnectDoorBlocker(Object& blocker) { _doorBlocker = blocker; }
  // Whether one can pass.
  void SetEnable(bool enable);
  Task<> OpenAsync();
  Task<> CloseAsync();

  bool IsOpen() const { return _isOpen; }
  E_Direction4 Exit{};

 protected:
  void OnDestroyed() override;

 private:
  Task<> AddIndicator();

  Ptr<AnimationClipPlayer> _animation;
  Ptr<Object> _doorBlocker;  // the wall before it
  Ptr<FieldIndicator> _indicator;
  Ptr<Object> _nextDoor;
  Subscriptions _room;  // doors are used again in the next one
  bool _isOpen = false;
};

}  // namespace Korvane

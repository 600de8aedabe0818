#pragma once

#include "battle/room/battle_enums.h"
#include "engine/anim/tween.h"
#include "engine/draw/line_renderer.h"
#include "engine/object/object.h"

namespace Tarsel {
class AnimationClipPlayer;
}

namespace Korvane {

class CharacterDistanceUnderChecker;
class CollisionEventHandler;
class GoCharacterBase;

// Something to pick up. It is thrown each time it is shown, and waits where it lands.
class GoDropItem : public Component {
  COMPONENT(GoDropItem, Component)
  SETTINGS((Ptr<TrailRenderer>, _trail), (Ptr<WorldVisual>, _mesh), (Ptr<Object>, _rotationRoot),
           // What is seen of it in the air, on its way to the player and on the ground.
           (Ptr<Object>, _defaultRoot), (Ptr<Object>, _moveRoot), (Ptr<Object>, _groundRoot),
           (float, _distanceCheck), (bool, _randomDropPosition, true))
 public:
  NESTED_ENUM(Phase, Drop, Grounded, MoveToPlayer);

  GoDropItem();
  ~GoDropItem() override;

  Subject<Ptr<GoCharacterBase>> OnGet;  // who took it

  // Throws it.
  virtual void Play();
  // Units a second.
  Task<> MoveToPlayerAsync(float moveSpeed, bool ignoreLiftUp, bool ignoreRotation);
  // From so far away it flies to the player by itself.
  void SetDistanceCheck(float distance) { _distanceCheck = distance; }
  // Stays visible in fog.
  void EnableLightFog();

  E_FieldDropType FieldDropType = E_FieldDropType::All;
  int CustomValue() const { return _customValue; }
  void SetCustomValue(int value) { _customValue = value; }

 protected:
  void OnActivated() override { Play(); }
  void OnDeactivated() override;
  void SetPhase(Phase phase);
  virtual void OnGrounded() { Rest(); }

 private:
  void Throw(glm::vec3 landing);
  void StopMoving();
  void Rest();
  void Wake();
  void ListenToTouches();
  void WatchDistance();
  Routine FlyToPlayer(float moveSpeed, bool ignoreLiftUp, bool ignoreRotation);

  int _customValue = 0;
  Sequence _dropSequence;
  Tween _rotation;
  bool _isGrounded = false;
  DelayedCall _landing;
  Subscription _touches;
  std::unique_ptr<CharacterDistanceUnderChecker> _distance;
};

// One that only shows itself, and vanishes where it lands.
class GoDropItemFieldDrop final : public GoDropItem {
  COMPONENT(GoDropItemFieldDrop, GoDropItem)
  SETTINGS((Ptr<AnimationClipPlayer>, _animationClipPlayer))
 public:
  Subject<> OnDisappearComplete;

 protected:
  void OnGrounded() override { DisappearAsync().Forget(); }

 private:
  Task<> DisappearAsync();
};

}  // namespace Korvane

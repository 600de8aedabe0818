#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterHero;
class IHeroController;

// Lets objects circle around a target.
class GoAutoRotation final : public Component {
  COMPONENT(GoAutoRotation, Component)
 public:
  struct Orbit {
    float RotationSpeed = 100;  // degrees a second
    float RadiusMin = 0.5f, RadiusMax = 3;
    float RadiusSpeed = 0.5f;
    bool LookOutward = false;
  };
  // Those with the same name are spread around the circle.
  void Initialize(Object* target, const std::vector<Ptr<Object>>& objects, Orbit orbit);
  // Wider while the player steers.
  void SetDependencyHero(IHeroController& controller, GoCharacterHero& hero);
  void SetRadiusUp(bool enable) { _isRadiusUp = enable; }
  void SetSpeed(float speed) { _orbit.RotationSpeed = speed; }

 private:
  void Update();

  Ptr<Object> _target;
  std::vector<Ptr<Object>> _objects;  // in their order on the circle
  Orbit _orbit;
  float _currentRadius = 0;  // from 0 for the least to 1
  bool _isRadiusUp = false;
  Subscription _update;
  Subscriptions _controls;
};

}  // namespace Korvane

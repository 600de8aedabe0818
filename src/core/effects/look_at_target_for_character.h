#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Turns a part of a character, such as its head or gun, towards the character's target.
class LookAtTargetForCharacter : public Component {
  COMPONENT(LookAtTargetForCharacter, Component)
  SETTINGS((float, _rotationSpeed, 10.0f),  // radians a second
           (Ptr<Object>, _targetTrm),       // the part
           (bool, _fixY, true),             // keeps its height
           (bool, _fixX), (bool, _enableToStart, true),
           (bool, ApplyShootDirection, true))  // the character shoots along the part
 public:
  // The character's present target, which may be missing, and the clock of its team.
  void Initialize(std::function<Ptr<Object>()> target, std::function<float()> deltaTime);
  void On() { _isActive = true; }
  void Off() { _isActive = false; }
  glm::vec3 GetDirection() const { return _targetTrm->Forward(); }

 protected:
  void OnFrame() override;

 private:
  std::function<Ptr<Object>()> _target;
  std::function<float()> _deltaTime;
  bool _isActive = false;
};

}  // namespace Korvane

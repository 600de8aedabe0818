#pragma once

#include <glm/vec3.hpp>

#include "framework/framework.h"

namespace Tarsel {

// A throw from one point to another that takes a given time under a given gravity.
class ParabolaSampler {
 public:
  ParabolaSampler(glm::vec3 from, glm::vec3 to, float gravity, float targetTime);

  // Moves on by so much time. Past the end the fall goes on.
  glm::vec3 Sample(float delta);
  glm::vec3 SampleByProgress(float progress) const { return PointAt(_targetTime * progress); }
  // Where it reaches the ground at height 0, or the end where it doesn't.
  glm::vec3 SampleTargetPosition() const;
  float ForwardSpeed() const { return _forwardSpeed; }

 private:
  glm::vec3 PointAt(float time) const;

  glm::vec3 _from, _forward;
  float _forwardSpeed, _upwardSpeed;
  float _gravity, _targetTime;
  float _time = 0;
};

}  // namespace Tarsel

/*
 * Computes points on a thrown object's path. The constructor solves the forward and upward speeds
 * so that the path meets the target at the target time; PointAt then evaluates it for any time.
 * Sample advances a stored clock, while sampling by progress leaves that clock alone.
 */
#include "framework/data/util/parabola_sampler.h"

#include <cmath>

namespace Tarsel {

// The order and width of these operations decide where missiles are; keep them.
ParabolaSampler::ParabolaSampler(glm::vec3 from, glm::vec3 to, float gravity, float targetTime)
    : _from(from),
      _forward(to.x - from.x, 0, to.z - from.z),
      _gravity(gravity > 0 ? -gravity : gravity),
      _targetTime(targetTime) {
  constexpr float Half = 0.70710677f;
  float distance = std::sqrt(_forward.x * _forward.x + _forward.z * _forward.z);
  _forwardSpeed = distance / (targetTime * Half) * Half;
  // With equal heights, gravity -10 and 2 seconds this is 20 / 2 = 10 upwards.
  _upwardSpeed = -((from.y - to.y) + _gravity * 0.5f * targetTime * targetTime) / (targetTime * Half) * Half;
  // A throw straight up or down has no direction to normalize; dividing by its distance would give
  // NaN.
  _forward = distance > 0.00001f ? _forward / distance : glm::vec3(0);
}

glm::vec3 ParabolaSampler::Sample(float delta) {
  _time += delta;
  return PointAt(_time);
}

glm::vec3 ParabolaSampler::PointAt(float time) const {
  double wide = time;
  auto height = static_cast<float>(_gravity * 0.5 * wide * wide + static_cast<double>(_upwardSpeed * time));
  return _from + glm::vec3(0, 1, 0) * height + _forward * (_forwardSpeed * time);
}

glm::vec3 ParabolaSampler::SampleTargetPosition() const {
  glm::vec3 point;
  // Only the last tenth is searched, in about a thousand steps; the first point at or below 0 ends
  // it.
  float progress = 0.9f;
  do {
    point = SampleByProgress(progress);
    progress += 0.0001f;
  } while (point.y > 0 && progress <= 1);
  return point;
}

}  // namespace Tarsel

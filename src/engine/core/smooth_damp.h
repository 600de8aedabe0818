#pragma once

#include <algorithm>
#include <cmath>
#include <limits>

#include <glm/geometric.hpp>

namespace engine {

// Follows a target like on a damped spring, without passing it. Called every frame with the same `velocity`,
// which it changes. After `smoothTime` seconds it has gone somewhat more than half the way, and after three
// times as many it is there. For numbers and vectors.
template <class T>
T SmoothDamp(T current, T target, T& velocity, float smoothTime, float deltaTime,
             float maxSpeed = std::numeric_limits<float>::infinity()) {
  if (deltaTime <= 0) return current;
  auto length = [](const T& v) {
    if constexpr (std::is_same_v<T, float>)
      return std::abs(v);
    else
      return glm::length(v);
  };
  smoothTime = std::max(0.0001f, smoothTime);
  float omega = 2 / smoothTime;
  float x = omega * deltaTime;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);

  T away = current - target;
  if (float distance = length(away), most = maxSpeed * smoothTime; distance > most) away *= most / distance;
  T passing = current - away;
  T step = (velocity + omega * away) * deltaTime;
  velocity = (velocity - omega * step) * decay;
  T result = passing + (away + step) * decay;
  // Past the target it stops there.
  if (glm::dot(target - current, result - target) > 0) {
    result = target;
    velocity = T(0);
  }
  return result;
}

}  // namespace engine

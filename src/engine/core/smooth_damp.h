#pragma once

namespace engine {

// Moves a value towards a target like a spring without swing, in about `smoothTime` seconds. `velocity` is
// kept between the calls.
inline float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds) {
  if (seconds <= 0) return current;
  float omega = 2 / (smoothTime > 0.0001f ? smoothTime : 0.0001f);
  float x = omega * seconds;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // close to exp(-x)
  float distance = current - target;
  float step = (velocity + omega * distance) * seconds;
  velocity = (velocity - omega * step) * decay;
  float next = target + (distance + step) * decay;
  if ((distance < 0) != (next > target)) return next;
  velocity = 0;  // never past the target
  return target;
}

}  // namespace engine

/*
 * Shifts and scales an object around a remembered rest pose by noise, one step a frame. Play
 * stores the pose and starts the routine; Stop writes the pose back and ends it, also when the
 * routine runs out by itself.
 */
#include "ui/animation/simple_perlin_noise_animator.h"

#include "engine/anim/noise.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_COMPONENT(SimplePerlinNoiseAnimator);

void SimplePerlinNoiseAnimator::OnActivated() {
  if (_playOnAwake) Play();
}

void SimplePerlinNoiseAnimator::Play() {
  // A replay must first put the object back, or the current offset would be stored as its rest
  // pose.
  Stop();
  if (!_target) _target = &Host();
  _tempPosition = _target->LocalPosition();
  _tempScale = _target->LocalScale();
  _isPlay = true;
  _floating = Start(Float());
}

void SimplePerlinNoiseAnimator::Stop() {
  // Does nothing unless playing, so a stale pose is not written.
  if (!std::exchange(_isPlay, false)) return;
  if (_target) {
    _target->SetLocalPosition(_tempPosition);
    _target->SetLocalScale(_tempScale);
  }
  _floating.Stop();
}

glm::vec3 SimplePerlinNoiseAnimator::GeneratePerlinVector(glm::vec3 degree, float progress, float randomKey) {
  return {degree.x * (Noise(progress, randomKey) - 0.5f),
          degree.y * (Noise(progress, randomKey * 0.5f) - 0.5f), 0};
}

Routine SimplePerlinNoiseAnimator::Float() {
  float positionKey = 10 * Random::Value(), scaleKey = 10 * Random::Value();
  float time = 0, direction = 1;
  while (_target) {
    time += Time::Delta() * direction;
    // Progress goes from 0 to 10 in a round: with an interval of 2, a time of 1 gives 5.
    float progress = time / std::max(0.001f, _interval) * 10;
    _target->SetLocalPosition(_tempPosition + GeneratePerlinVector(_position, progress, positionKey));
    _target->SetLocalScale(_tempScale + GeneratePerlinVector(_scale, progress, scaleKey));
    bool isOver = direction > 0 ? time > _interval : time < 0;
    if (isOver && _loop == LoopType::None) break;
    if (isOver && _loop == LoopType::Loop) time = 0;
    if (isOver && _loop == LoopType::Pingpong) {
      time = direction > 0 ? _interval : 0;
      direction = -direction;
    }
    co_await NextFrame();
  }
  Stop();
}

}  // namespace Korvane

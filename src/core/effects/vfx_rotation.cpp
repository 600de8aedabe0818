/*
 * Sets the angles at each activation when the duration is 0, or keeps turning in a loop when it is
 * positive.
 */
#include "core/effects/vfx_rotation.h"

#include "engine/anim/tween.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"

namespace Korvane {

REGISTER_COMPONENT(VfxRotation);

glm::vec3 VfxRotation::NextAngles() const {
  if (!_randomRotation) return _targetRotation;
  glm::vec3 angles;
  for (int axis = 0; axis < 3; ++axis) angles[axis] = Random::Range(_randomMin[axis], _randomMax[axis]);
  return angles;
}

void VfxRotation::OnActivated() {
  if (_duration == 0) Host().SetLocalAngles(NextAngles());
}

Task<> VfxRotation::RotateLoop() {
  while (true) {
    // Zero or negative durations wait here, so a duration raised later still starts the turning.
    co_await Until([this] { return _duration > 0; });
    // New angles are drawn for each turn.
    co_await Tween::LocalRotateBy(Host(), NextAngles(), _duration).SetEase(_curve);
  }
}

}  // namespace Korvane

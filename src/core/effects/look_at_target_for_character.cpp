/*
 * Each frame asks for the target through the callback given to Initialize and turns the part by a
 * limited angle. Until Initialize runs, nothing turns.
 */
#include "core/effects/look_at_target_for_character.h"

namespace Korvane {

REGISTER_COMPONENT(LookAtTargetForCharacter);

void LookAtTargetForCharacter::Initialize(std::function<Ptr<Object>()> target,
                                          std::function<float()> deltaTime) {
  _target = std::move(target);
  _deltaTime = std::move(deltaTime);
  // Overrides an On or Off that came earlier.
  _isActive = _enableToStart;
}

void LookAtTargetForCharacter::OnFrame() {
  auto target = _isActive && _target ? _target() : nullptr;
  if (!target || !_targetTrm) return;
  auto direction = target->Position() - Host().Position();
  if (_fixX) direction.x = 0;
  if (_fixY) direction.y = 0;
  // A target straight above leaves no direction once y is dropped, so the part keeps its heading.
  if (direction != glm::vec3(0)) _targetTrm->TurnTowards(direction, _rotationSpeed * _deltaTime());
}

}  // namespace Korvane

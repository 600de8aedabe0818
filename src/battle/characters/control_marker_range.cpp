/*
 * Tracks the enemy colliders inside a trigger and colours the marker's particles by whether there
 * are any. An enemy that enters raises the flag at once; leaving only shortens the list, and
 * OnStep lowers the flag when it finds the list empty.
 */
#include "battle/characters/control_marker_range.h"

namespace Korvane {

REGISTER_COMPONENT(ControlMarkerRange);

void ControlMarkerRange::OnTriggerEnter(engine::Collider& other) {
  if (other.Host().Tag() != Tag::Enemy) return;
  _enemyInRange.emplace_back(other);
  _hasEnemy = true;
  SetParticleColor();
}

void ControlMarkerRange::OnTriggerExit(engine::Collider& other) { std::erase(_enemyInRange, &other); }

void ControlMarkerRange::OnStep() {
  // Enemies destroyed or switched off inside the ring are dropped here, without an exit.
  std::erase_if(_enemyInRange, [](auto& enemy) { return !enemy || !enemy->Host().ActiveInTree(); });
  if (!_enemyInRange.empty() || !_hasEnemy) return;
  _hasEnemy = false;
  SetParticleColor();
}

void ControlMarkerRange::SetParticleColor() {
  auto& ring = !_hasEnemy ? GradientRing_Normal : LongRange ? GradientRing_Range : GradientRing_Melee;
  auto& bottom = !_hasEnemy ? GradientBottom_Normal : LongRange ? GradientBottom_Range : GradientBottom_Melee;
  if (_particle_Ring) _particle_Ring->colorOverLife = ring;
  if (_particle_Bottom) _particle_Bottom->colorOverLife = bottom;
}

}  // namespace Korvane

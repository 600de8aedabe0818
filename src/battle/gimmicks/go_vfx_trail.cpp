/*
 * Turns flat particles to the yaw of the carrier above, or to its own without one, at each
 * activation; -90 degrees becomes 270.
 */
#include "battle/gimmicks/go_vfx_trail.h"

#include "engine/draw/particle_system.h"

namespace Korvane {

REGISTER_COMPONENT(GoVfxTrail);

void GoVfxTrail::OnActivated() {
  auto* parent = Host().Parent();
  auto* carrier = parent ? parent->GetInParents<BattleFieldObject>(true) : nullptr;
  float yaw = (carrier ? carrier->Host() : Host()).Angles().y;
  for (auto& particles : _targetParticles)
    if (particles && particles->isFlat) particles->heading = glm::radians(yaw < 0 ? yaw + 360 : yaw);
}

}  // namespace Korvane

/*
 * Moves one object by a steady velocity, and holds another's heading.
 */
#include "core/effects/movement.h"

#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(Movement);
REGISTER_COMPONENT(IgnoreParentRotation);

void Movement::OnFrame() { Host().SetPosition(Host().Position() + movementVector * Time::Delta()); }

// The late step overrides turns made during OnFrame.
void IgnoreParentRotation::OnLateFrame() { Host().LookAt(Host().Position() + _targetDirection); }

}  // namespace Korvane

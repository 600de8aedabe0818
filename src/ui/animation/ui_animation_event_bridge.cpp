/*
 * Registers two components whose methods stand in the header.
 */
#include "ui/animation/ui_animation_event_bridge.h"

namespace Korvane {

REGISTER_COMPONENT(UIAnimationEventBridge);
REGISTER_COMPONENT(UIInputBlock);

}  // namespace Korvane

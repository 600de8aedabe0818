/*
 * Registers the component that runs a given action when destroyed.
 */
#include "core/effects/plain_component.h"

namespace Korvane {

REGISTER_COMPONENT(PlainComponent);

}  // namespace Korvane

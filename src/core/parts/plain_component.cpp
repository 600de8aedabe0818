/*
 * Registers the component that runs a callback when its object ends.
 */
#include "core/parts/plain_component.h"

namespace Korvane {

REGISTER_COMPONENT(PlainComponent);

}  // namespace Korvane

#include "ui/utility/ui_raycast.h"

namespace Korvane {

REGISTER_COMPONENT(UIRaycast);

}  // namespace Korvane

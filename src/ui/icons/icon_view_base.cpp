/*
 * Registers the shared base of the icons; its methods stand inline in the header.
 */
#include "ui/icons/icon_view_base.h"

namespace Korvane {

REGISTER_COMPONENT(IconViewBase);

}  // namespace Korvane

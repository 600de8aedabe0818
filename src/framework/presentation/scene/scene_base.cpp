/*
 * Registers the scene base component, whose operations are defined in its header.
 */
#include "framework/presentation/scene/scene_base.h"

namespace Tarsel {

REGISTER_COMPONENT(SceneBase);

}  // namespace Tarsel

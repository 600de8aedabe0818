#include "battle/gimmicks/go_gimmick_base.h"

namespace Korvane {

REGISTER_COMPONENT(GoGimmickBase);

}  // namespace Korvane

#include "battle/gimmicks/go_drop_item.h"

namespace Korvane {

REGISTER_COMPONENT(GoDropItem);

Task<> GoDropItem::MoveToPlayerAsync(float, bool, bool) { throw std::logic_error("not built yet"); }
void GoDropItem::EnableLightFog() { throw std::logic_error("not built yet"); }

}  // namespace Korvane

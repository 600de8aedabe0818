#include "battle/hud/battle_notification_view.h"

namespace Korvane {

REGISTER_COMPONENT(BattleNotificationView);

Task<> BattleNotificationView::ShowAsync(std::string, int) { throw std::logic_error("not built yet"); }

}  // namespace Korvane

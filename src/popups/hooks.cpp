#include "popups/hooks.h"

#include "battle/hooks.h"

namespace Korvane {

void ConnectPopupHooks() { ConnectBattleHooks(); }

}  // namespace Korvane

/*
 * Registers the starters for the battle, team and dialogue scenes.
 */
#include "scenes/debug_starters.h"

namespace Korvane {

REGISTER_COMPONENT(ScBattleDebugPresenter);
REGISTER_COMPONENT(ScBattleReadyDebugPresenter);
REGISTER_COMPONENT(ScDialogueDebugPresenter);

}  // namespace Korvane

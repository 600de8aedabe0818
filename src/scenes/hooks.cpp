/*
 * Points the function hooks of lower layers at the lobby and battle code that does the work, after
 * connecting those of the popups.
 */
#include "scenes/hooks.h"

#include "battle/popups/next_run.h"
#include "popups/hooks.h"
#include "popups/shop/popup_daily_packages.h"
#include "scenes/battle/battle_start_use_case.h"
#include "scenes/lobby/lobby_use_case.h"

namespace Korvane {

void ConnectSceneHooks() {
  ConnectPopupHooks();
  UpdateLobbyInfoAsync = &ScLobbyUseCase::UpdateLobbyInfoAsync;
  StartBattleAsync = &BattleStartUseCase::BattleStartAsync;
  EndBattleAsync = &BattleStartUseCase::BattleEndAsync;
}

}  // namespace Korvane

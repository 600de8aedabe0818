#include "scenes/hooks.h"

#include "battle/popups/next_run.h"
#include "popups/hooks.h"
#include "scenes/battle/battle_start_use_case.h"

namespace Korvane {

void ConnectSceneHooks() {
  ConnectPopupHooks();
  StartBattleAsync = &BattleStartUseCase::BattleStartAsync;
  EndBattleAsync = &BattleStartUseCase::BattleEndAsync;
}

}  // namespace Korvane

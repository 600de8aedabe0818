#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/server_enums.h"
#include "engine/core/task.h"
#include "framework/data/assets/row.h"
#include "framework/framework.h"

namespace Korvane {

struct RevenantRegularEventMaster;
struct SceneParam;
class UserRecoveryModel;

// The ways into a battle and out of it. Those into it end when the battle has begun.
struct BattleStartUseCase {
  // Throws where the server doesn't allow it. The player is told when his team is incomplete.
  static Task<> BattleStartAsync(E_Scene prevScene, int world, WorldType worldType,
                                 std::shared_ptr<UserRecoveryModel> stamina, bool isPractice);
  // The first battle of all, with heroes of its own.
  static Task<> TutorialBattleStartAsync();
  // Heroes on trial.
  static Task<> BattleExperienceBattleStartAsync(Row<RevenantRegularEventMaster> event);
  static Task<> MoveSceneAsync(std::shared_ptr<SceneParam> sceneParam);

  // Back to where the run was entered. The hero is that of the hero screen.
  static Task<> BattleEndAsync(E_Scene returnScene, int64_t heroUid);
  // From a screen where the player looks after his heroes: to the battle's result that has led him there, or else to
  // the scene before.
  static Task<> BackToResultAsync();
};

}  // namespace Korvane

#pragma once

#include <functional>

#include "data/enums/common_enums.h"
#include "data/enums/server_enums.h"
#include "engine/core/living.h"
#include "engine/core/task.h"
#include "framework/hook.h"
#include "master/world_masters.h"

namespace Korvane {

class PopupBattleResult;
class UserRecoveryModel;

// The ways into a battle and out of it. The scenes, which lie above, set these.
inline Hook<Task<>(E_Scene returnScene, int worldId, WorldType worldType,
                   std::shared_ptr<UserRecoveryModel> stamina, bool isPractice)>
    StartBattleAsync{"StartBattleAsync", [](auto&&...) { return Task<>::FromResult(); }};
// The hero is that of the hero screen; 0 for other scenes.
inline Hook<Task<>(E_Scene returnScene, int64_t heroUid)> EndBattleAsync{
    "EndBattleAsync", [](E_Scene, int64_t) { return Task<>::FromResult(); }};

// What comes after a run: the same world again, or the next one. The result pages offer it while the battle
// is still there and, later, without one.
struct NextRun {
  // The next level of the same mode and group. Null after the last.
  static Row<WorldMaster> NextLevel(const WorldMaster& world);
  // The one that this level opens, else the first of the next group where the table names no opener. Null after the
  // last.
  static Row<WorldMaster> NextGroup(const WorldMaster& world);
  // The screen of that mode will open there.
  static void Remember(const WorldMaster& next, const WorldMaster& current);

  enum class Answer { No, Run, Practice };
  // Asks only in a world of the main mode that was cleared before.
  static Task<Answer> OfferPracticeAsync(Row<WorldMaster> world);
  // Starts a run from that page. Practice is offered first in a world that was cleared before, and stamina
  // where there is too little; then the page may stay.
  static Task<> StartAsync(Row<WorldMaster> world, Ptr<PopupBattleResult> page, E_Scene returnScene);
  // To the world after that of the page, or back to the floors when a new one has opened.
  static Task<> GoOnAsync(Ptr<PopupBattleResult> page, E_Scene returnScene);
  static WorldType TypeOf(const WorldMaster& world);
  // What a run is paid with: stamina, or a ticket of the invasion.
  static E_ItemType TicketOf(const WorldMaster& world);
};

}  // namespace Korvane

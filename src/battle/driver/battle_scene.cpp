/*
 * Loads the battle scene for the run's current room and has RunCalls repeat the load until a
 * battle scene stands or the player leaves.
 */
#include "battle/driver/battle_scene.h"

#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/room_popups.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {

static Task<bool> TryLoadRoomAsync(std::shared_ptr<SceneParam> run, Ptr<LoadingRoom> loadingRoom,
                                   bool isShowLoading) {
  // Holds its own share of the run, so the run lives as long as the initializer does.
  auto initialize = [run, loadingRoom](ISceneBase& loaded) {
    return dynamic_cast<IBattleScene&>(loaded).InitializeAsync(run, loadingRoom);
  };
  co_await SceneManager::LoadSceneAsync(
      {.presenter = "ScBattlePresenter", .initializer = initialize, .isShowLoading = isShowLoading});
  // Judged by the scene that now stands, not by the load having ended; false counts as a failed
  // try.
  co_return dynamic_cast<IBattleScene*>(SceneManager::CurrentScene()) != nullptr;
}

Task<Ptr<IBattleScene>> IBattleScene::LoadAsync(std::shared_ptr<SceneParam> run, Ptr<LoadingRoom> loadingRoom,
                                                bool isShowLoading) {
  co_await RunCalls::InsistOnAsync([=] { return TryLoadRoomAsync(run, loadingRoom, isShowLoading); },
                                   run->ReturnScene);
  co_return dynamic_cast<IBattleScene*>(SceneManager::CurrentScene());
}

}  // namespace Korvane

#include "battle/driver/battle_scene.h"

#include "battle/driver/run_calls.h"
#include "battle/driver/scene_param.h"
#include "battle/popups/room_popups.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {

Task<Ptr<IBattleScene>> IBattleScene::LoadAsync(std::shared_ptr<SceneParam> run, Ptr<LoadingRoom> loadingRoom,
                                                bool isShowLoading) {
  Ptr<IBattleScene> scene;
  auto load = [&]() -> Task<bool> {
    co_await SceneManager::LoadSceneAsync({.presenter = "ScBattlePresenter",
                                           .initializer =
                                               [run, loadingRoom](ISceneBase& loaded) {
                                                 return dynamic_cast<IBattleScene&>(loaded).InitializeAsync(
                                                     run, loadingRoom);
                                               },
                                           .isShowLoading = isShowLoading});
    scene = dynamic_cast<IBattleScene*>(SceneManager::CurrentScene());
    co_return static_cast<bool>(scene);
  };
  co_await RunCalls::InsistOnAsync(load, run->ReturnScene);
  co_return scene;
}

}  // namespace Korvane

#include "scenes/debug_starters.h"

#include "app/journey/samples/samples.h"

namespace Korvane {
namespace {

// As if the scene's file held the starter, and no scene had come before it.
template <class Presenter, class Starter>
Task<> StartAloneAsync() {
  co_await SceneManager::UnloadSceneFileAsync(SceneManager::CurrentScene());
  co_await Until([] { return !SceneManager::CurrentScene(); });
  SceneManager::ClearStack();
  auto* scene = co_await SceneManager::LoadSceneFileAsync(std::string(Presenter::Class().name));
  scene->sceneObject().template Add<Starter>();
}

[[maybe_unused]] const bool starterSamples = AddSamples({
    {"ScBattle alone", &StartAloneAsync<ScBattlePresenter, ScBattleDebugPresenter>},
    {"ScBattleReady alone", &StartAloneAsync<ScBattleReadyPresenter, ScBattleReadyDebugPresenter>},
    {"ScDialogue alone", &StartAloneAsync<ScDialoguePresenter, ScDialogueDebugPresenter>},
});

}  // namespace
}  // namespace Korvane

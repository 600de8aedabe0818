/*
 * Turns a presenter's name into a loaded scene and hands back the presenter found in it. The name
 * is first cut down to the scene's name, which is then loaded directly or out of a downloaded
 * bundle. The new scene stands beside the current one until somebody unloads either.
 */
#include <algorithm>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/object/scenes.h"
#include "engine/templates/scene_file.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/config.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Tarsel {
namespace {

// The scenes that play before anything has been downloaded.
constexpr std::string_view builtinScenes[] = {"ScEntry", "ScTitle", "ScDownload"};

// Loads a scene out of its bundle, which is closed again afterwards. The bundles it needs stay open.
Task<LoadedScene*> LoadFromBundle(std::string sceneName) {
  auto table = co_await AssetServices::Bundles->GetAssetBundleListAsync();
  if (!table) throw std::runtime_error("the list of asset bundles can't be had");
  // "ScLobby" is looked up as "scenes_sclobby".
  auto file = "scenes_" + ToLower(sceneName);
  auto* data = table->Find(file);
  if (!data) {
    LogTrace("There is no bundle {}; the built-in scene stands in", file);
    co_return co_await LoadScene(sceneName);
  }

  co_await AssetServices::BundleLoader->LoadDependencyData(data->Dependencies);
  co_await AssetServices::Bundles->DownloadAsync(file);
  auto bundle = AssetBundleCache::Open(file);
  // Runs when the coroutine's scope ends, after the LoadScene below has finished or thrown, so the
  // bundle stays open while the scene is read.
  ScopedSubscription closing = Subscription::FromAction([bundle] {
    if (bundle) bundle->Close();
  });
  if (bundle) {
    auto paths = bundle->ScenePaths();
    // The first path that contains the name is taken. Without a match, or without an open bundle,
    // the plain name is loaded.
    auto path = std::ranges::find_if(
        paths, [&](auto& candidate) { return candidate.find(sceneName) != candidate.npos; });
    if (path != paths.end()) sceneName = *path;
  }
  co_return co_await LoadScene(sceneName);
}

}  // namespace

std::string SceneManager::ToSceneName(std::string_view presenter) {
  std::string name(presenter);
  // Each word is cut from what the previous ones left, so their order can matter.
  for (auto& word : Config::Instance()->ToSceneNameRemoveWords) name = ReplaceAll(name, word, "");
  return name;
}

Task<ISceneBase*> SceneManager::LoadSceneFileAsync(std::string presenter) {
  auto name = ToSceneName(presenter);
  LogTrace("LoadSceneFileAsync() {}", name);
  // Without a bundle service every scene counts as built in.
  bool isBuiltin =
      std::ranges::find(builtinScenes, name) != std::end(builtinScenes) || !AssetServices::Bundles;
  auto* loaded = isBuiltin ? co_await LoadScene(name) : co_await LoadFromBundle(name);
  for (auto& root : loaded->Roots()) {
    // The exact class name is compared, so a presenter of a derived class is not accepted, nor one
    // below the root objects.
    auto* component = root->Get<ISceneBase>();
    if (component && component->GetClass().name == presenter) co_return component;
  }
  // Otherwise the useless scene would stay loaded beside the current one.
  Scenes::Unload(*loaded);
  throw std::runtime_error(fmt::format("the scene {} has no {}", name, presenter));
}

Task<> SceneManager::UnloadSceneFileAsync(ISceneBase* scene) {
  if (auto* loaded = scene->sceneObject().Scene()) Scenes::Unload(*loaded);
  return Task<>::FromResult();
}

}  // namespace Tarsel

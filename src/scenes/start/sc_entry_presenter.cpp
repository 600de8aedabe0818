/*
 * Copies the shipped master tables into place, starts the application's services, and opens the
 * title, each step waiting for the one before.
 */
#include "scenes/start/sc_entry_presenter.h"

#include "core/app.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/io/files.h"
#include "framework/data/assets/master_loader.h"
#include "framework/presentation/scene/scene_manager.h"
#include "master/catalogue.h"
#include "master/master_updater.h"

namespace Korvane {

REGISTER_COMPONENT(ScEntryPresenter);

Task<> InitialMasterCopyFromStreamingAssetAsync() {
  for (auto& table : AllMasters()) {
    // These are left to FirstScene::UpdateAssetbundleMaster, which takes them from the bundles.
    if (std::ranges::count(MasterUpdater::BundledTables, table.name) > 0) continue;
    auto name = std::string(table.name) + ".msgpack";
    auto target = MasterLoader::PathOf(table.name);
    auto source = Files::ShippedFolder() + "/Master/" + name;
    // An existing file stays, so a table downloaded since isn't overwritten by the shipped one.
    if (Files::Exists(target) || !Files::Exists(source)) continue;
    LogTrace("Copy Initial File:{} to {}", source, target);
    try {
      Files::Copy(source, target);
    } catch (const FileError& error) {
      // A failed copy is only logged, and the other tables still get their turn.
      LogError("Error : {} => {}", error.what(), source);
    }
  }
  return Task<>::FromResult();
}

Task<> ScEntryPresenter::InitializeAsync() {
  Time::SetFrameRate(60);
  co_await InitialMasterCopyFromStreamingAssetAsync();
  co_await App::InitializeAsync();
  LogTrace("entry setting");
  SceneManager::LoadSceneAsync({.presenter = "ScTitlePresenter", .isShowLoading = false}).Forget();
}

}  // namespace Korvane

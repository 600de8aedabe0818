/*
 * Puts the bundled master tables in place as files and then picks the first scene of the game.
 * MoveAsync checks the tables and loads the atlases, sends a nameless account to a prologue, and
 * logs any other in before EnterGameAsync chooses between tutorial battle and lobby.
 * UpdateAssetbundleMaster replaces only missing or unreadable files, so ForgetAssetbundleMaster
 * deletes them when newer ones are due.
 */
#include "scenes/start/first_scene.h"

#include "api/user/login_use_case.h"
#include "common/navigation/scene_move.h"
#include "common/presenter/scopes.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/io/files.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/assets/master_loader.h"
#include "master/master_updater.h"
#include "scenes/battle/battle_start_use_case.h"
#include "scenes/story/sc_dialogue_view.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

// A file may have been cut off since it was written.
bool IsSound(const std::optional<std::string>& table) {
  try {
    // A missing file, an empty table and one that Unwrap throws on all count as unsound.
    return table && !MasterLoader::Unwrap(*table).empty();
  } catch (const std::exception&) {
    return false;
  }
}

// Runs on the new lobby while it loads.
Task<> UncoverLobbyAsync(std::shared_ptr<Cover> cover) {
  // The cover stays until the atlases are there, so that the lobby isn't seen without its
  // pictures.
  co_await Until(SceneManager::AreAtlasesLoaded);
  co_await cover->LiftAsync();
  App::MainMenu->RestartMenu(true, true);
}

}  // namespace

void FirstScene::ForgetAssetbundleMaster() {
  for (auto name : MasterUpdater::BundledTables) Files::Delete(MasterLoader::PathOf(name));
}

Task<bool> FirstScene::UpdateAssetbundleMaster() {
  bool changed = false, isLacking = false;
  for (auto name : MasterUpdater::BundledTables) {
    auto path = MasterLoader::PathOf(name);
    if (IsSound(Files::Read(path))) continue;
    auto bytes = co_await AssetServices::Loader->LoadBytesAsync(fmt::format("Master/{}", name));
    if (!IsSound(bytes)) {
      LogError("not found master(in ab) : {}", name);
      MasterLoader::Damaged().Publish(std::string(name));
      // The loop goes on, so one lacking table doesn't keep the others from being copied.
      isLacking = true;
      continue;
    }
    // The disk may be full, which is then the player's to hear.
    auto store = [&](auto&&) {
      Files::Write(path, *bytes);
      return Task<bool>::FromResult(true);
    };
    // Nothing is fetched here: the downloader runs store, which writes the bytes in hand. Its
    // references stay valid because the call is awaited within this pass of the loop.
    if (!co_await MultiFileDownloader(1).DownloadAsync({{std::string(name), store}})) co_return false;
    changed = true;
    LogTrace("ab_master_update : {}", name);
  }
  if (isLacking) co_return co_await App::MasterUpdater->DownloadAsync();  // the listed ones, which will do
  if (!changed) co_return true;
  // Tables read before the copy would otherwise still be served from the cache.
  MasterLoader::ClearCacheAll();
  LogTrace("master updated (in assetbundle)");
  co_return true;
}

Task<> FirstScene::MoveAsync(std::string nickName, std::string prologueFileName) {
  if (!co_await UpdateAssetbundleMaster()) co_return;
  co_await App::SetAtlasLoader();
  if (nickName.empty()) {
    auto prologues = PrologueNames();
    // Only the first entry counts: an empty list, or an empty first name, gives the scene's own
    // prologueFileName.
    auto first = prologues.empty() || prologues.front().empty() ? prologueFileName : prologues.front();
    SceneMove::ToDialogue(first);
    co_return;
  }
  if (!co_await LoginUseCase::LoginAsync()) co_return;
  EnterGameAsync().Forget();  // the caller blocks the input, which the first scene may need
}

Task<> FirstScene::EnterGameAsync() {
  // Any recorded tutorial id is enough for the lobby.
  if (!GameDataManager::Instance().TutorialIds.empty()) co_return co_await MoveToLobbyAsync();
  auto block = HoldInput();
  co_await App::LoadMainMenuAsync();
  co_await Until(SceneManager::AreAtlasesLoaded);
  BattleStartUseCase::TutorialBattleStartAsync().Forget();
}

Task<> FirstScene::MoveToLobbyAsync() {
  auto block = HoldInput();
  co_await App::LoadMainMenuAsync();
  co_await App::SetAtlasLoader();
  // Shared with the initializer and with UncoverLobbyAsync, so the cover lives until it has been
  // lifted.
  auto cover = std::make_shared<Cover>(co_await Cover::LoadingAsync());
  // The cover is up by now, so the input needn't be held through the load.
  block.Release();
  App::Popup->ShowLoading(false);
  co_await SceneManager::LoadSceneAsync(
      {.presenter = PresenterOf(E_Scene::ScLobby),
       .initializer = [cover](ISceneBase&) { return UncoverLobbyAsync(cover); },
       .isShowLoading = false});
}

}  // namespace Korvane

/*
 * Starts the application's services in the order of their needs. Saves, texts, the built-in loader
 * and popups work without a server, so they come first and can report a failure; the list of
 * servers is then asked for until it is read, and bundles, masters, faders and sound follow.
 * contentUrls is shared: ReadServerListAsync fills it, and the asset services and the master
 * updater take their addresses from it. The main menu and the atlas loader are made later, on
 * demand.
 */
#include "scenes/start/app_start.h"

#include "api/env/connect.h"
#include "battle/driver/run_calls.h"
#include "common/errors/network_error_handler.h"
#include "common/localization/localize.h"
#include "common/settings/performance_controller.h"
#include "core/app.h"
#include "core/main_menu/main_menu_manager.h"
#include "core/services.h"
#include "core/sound/sound_manager.h"
#include "engine/core/log.h"
#include "engine/core/recently_used.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/object/scenes.h"
#include "engine/sound/sound_clip.h"
#include "engine/templates/plain.h"
#include "framework/data/assets/asset_bundle_local_loader.h"
#include "framework/data/assets/asset_services.h"
#include "framework/data/config/config.h"
#include "framework/data/network/base_request.h"
#include "framework/data/save/save_data.h"
#include "framework/data/serializer/serializer.h"
#include "framework/hook.h"
#include "master/master_updater.h"
#include "scenes/hooks.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

UrlByServer contentUrls;

// A copy that stays while scenes come and go.
Task<Object*> MakeAsync(std::shared_ptr<IAssetLoader> loader, std::string path) {
  auto original = co_await loader->LoadAsync<Template>(path);
  if (!original) throw std::runtime_error("there is no " + path);
  auto& copy = Instantiate(*original);
  Scenes::KeepAcrossLoads(copy);
  co_return &copy;
}

void PrepareSaves(const Config& config) {
  SaveDataManager::SetCrypto(config.SaveDataCryptoKey, config.DefaultCryptoOption);
  SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
  SaveDataManager::SaveKeyPrefix = "DEV";
}

void MakeAssetServices(const Config& config) {
  // Shipped bundles are read from the application's own folder. Otherwise the address comes from
  // contentUrls, so the list of servers must have been read by now.
  bool isShipped = config.AssetBundlesPathType == AssetBundlePath::StreamingAsset;
  AssetServices::Bundles = std::make_shared<AssetBundleManager>(
      isShipped ? config.AssetBundlesStreamingAssetPathForUrl() : contentUrls.AssetBundle,
      config.AssetBundlesLocalStorePath());
  AssetServices::BundleCache = std::make_shared<AssetBundleCache>();
  AssetServices::BundleLoader =
      std::make_shared<AssetBundleAssetLoader>(AssetServices::Bundles, AssetServices::BundleCache);
  // Replaces the built-in loader that served alone until here. The bundle loader inside shares the
  // manager and the cache made just above.
  AssetServices::Loader = std::make_shared<MultiAssetLoader>(std::vector<std::shared_ptr<IAssetLoader>>{
      AssetServices::BuiltinLoader, std::make_shared<AssetBundleLocalLoader>(), AssetServices::BundleLoader,
      std::make_shared<ResourcesAssetLoader>(PlainTemplates())});
}

void PrepareRequests() {
  BaseRequest::SetSerializer(std::make_shared<ObjectJsonSerializer>());
  NetworkErrorHandler::InitializeErrorHandler();
}

void PrepareSound() {
  auto& sound = SoundManager::Instance();
  auto& options = OptionSaveData::Instance();
  // Takes the loader as it is now, so this has to run after MakeAssetServices.
  sound.Initialize(AssetServices::Loader);
  sound.SetBgmVolume(options.MusicVolume);
  sound.SetSeVolume(options.SeVolume);
  sound.SetVoiceVolume(options.VoiceVolume);
}

void WatchInternet() {
  // Static, so that the subscription outlives this function; a plain local would end the watch on
  // return.
  static ScopedSubscription watching;
  watching = Device::Reachable().Changes().Subscribe([](Reachability status) {
    // Any other status counts as a lost connection. The notice and the hold on battle calls are
    // both started without waiting for either.
    if (status == Reachability::Verified || status == Reachability::Pending) return;
    NetworkErrorHandler::ShowLostConnectionAsync().Forget();
    RunCalls::HoldWhileToldAsync().Forget();
  });
}

// The list of servers; without it nothing else can be reached, so the player is asked until it is there.
Task<> ChooseServerAsync() {
  // Only a successful read leaves the loop. Both handlers merely log and fall through to the
  // popup, which stands outside them because C++ allows no co_await in a handler.
  while (true) {
    try {
      co_await ReadServerListAsync();
      co_return;
    } catch (const CompletedException& lost) {
      LogWarning("No connection: {}", lost.what());
    } catch (const std::exception& error) {
      LogError("The list of servers can't be had: {}", error.what());
    }
    co_await App::Popup->ShowOkAsync({.desc = Localize::Get("SYSTEM_ERROR_NETWORK_CONNECT"),
                                      .yes = Localize::Get(E_Localize::SYSTEM_POPUP_RETRY)});
  }
}

}  // namespace

Task<> ReadServerListAsync() {
  contentUrls = co_await Api::Env::Connect::UseCase::ConnectAsync();
  bool areBundlesShipped = Config::Instance()->AssetBundlesPathType == AssetBundlePath::StreamingAsset;
  // During startup there is no bundle manager yet, and MakeAssetServices takes the address itself.
  // On later calls, as from the title, the existing manager is pointed at the new one. Shipped
  // bundles keep their folder.
  if (AssetServices::Bundles && !areBundlesShipped) AssetServices::Bundles->SetUrl(contentUrls.AssetBundle);
}

// What can be shown without a server comes first, so that a failure can be told.
Task<> App::InitializeAsync() {
  ConnectSceneHooks();
  HookBase::RequireAll();
  auto config = Config::Instance();
  if (!config) throw std::runtime_error("the game's settings are missing");
  FileWriter::RemoveLeftovers(Files::PersistentFolder());
  PrepareSaves(*config);
  // Negative settings become 0. The cast comes before the shift because 2048 << 20 would overflow
  // an int; 64 gives 67108864 bytes.
  auto bytes = [](int megabytes) { return static_cast<size_t>(std::max(0, megabytes)) << 20; };
  Texture::Kept().SetLimit(bytes(config->KeptPictures));
  SoundClip::Kept().SetLimit(bytes(config->KeptSounds));
  PerformanceController::UpdatePerformance(PerformanceType(OptionSaveData::Instance().PerformanceTypeIndex));
  SystemLocalization::Current = std::make_unique<SystemLocalization>();
  SystemLocalization::Current->Load();

  AssetServices::BuiltinLoader = std::make_shared<ResourcesAssetLoader>();
  // Lets the input blocker and the popups load before any server is known.
  AssetServices::Loader = AssetServices::BuiltinLoader;
  InputBlocker =
      (co_await MakeAsync(AssetServices::BuiltinLoader, "DefaultInputBlocker"))->Get<DefaultInputBlocker>();
  Popup = std::make_unique<PopupManager>(AssetServices::BuiltinLoader);
  co_await Popup->InitializeAsync();
  // Needs Popup and the loaded texts, since it tells the player of a failure through them.
  co_await ChooseServerAsync();

  MakeAssetServices(*config);
  // The lambda reads contentUrls at each call, so a list read later reaches the same updater.
  MasterUpdater = std::make_shared<Korvane::MasterUpdater>([] { return contentUrls.Master; });
  ScreenFader = (co_await MakeAsync(AssetServices::BuiltinLoader, "ScreenFader"))->Get<Tarsel::ScreenFader>();
  ScreenFader->FadeOutImmediate();
  // Loaded through the full loader, unlike the fader above, and therefore only after
  // MakeAssetServices.
  LoadingScreenFader =
      (co_await MakeAsync(AssetServices::Loader, "WorldEntryScreenFader"))->Get<LoadingScreenFaderBase>();
  LoadingScreenFader->FadeOutImmediate();
  PrepareRequests();
  PrepareSound();
  StartServices();
  WatchInternet();
}

Task<> App::LoadMainMenuAsync() {
  if (MainMenu) co_return;
  auto menu = std::make_shared<MainMenuManager>();
  co_await menu->InitializeAsync(AssetServices::Loader);
  // Set only once the menu is initialised. If that throws, MainMenu stays empty and the next call
  // makes a new one.
  MainMenu = menu;
}

Task<> App::SetAtlasLoader() {
  if (AtlasLoader) co_return;
  AtlasLoader = co_await MakeAsync(AssetServices::Loader, "Prefabs/AtlasLoader");
}

// The preference replaces only the leading number; the suffix is always added. Without it the
// result is 1.8.0.b1271.dev2.
std::string App::Version() { return Preferences::GetString("ForceVersion", "1.8.0") + ".b1271.dev2"; }

}  // namespace Korvane

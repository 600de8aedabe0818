/*
 * Loads the client's settings from a built-in text, keeps one shared instance of them and joins
 * its fields into the folders of asset bundles.
 */
#include "framework/data/config/config.h"

#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace Tarsel {
namespace {

constexpr auto SaveName = "ConfigData";
std::shared_ptr<Config> instance;

}  // namespace

std::string ToPath(AssetBundlePath path) {
  return path == AssetBundlePath::StreamingAsset ? Files::ShippedFolder() : Files::PersistentFolder();
}

// A failed load leaves `instance` null, so the next call loads and logs again.
std::shared_ptr<Config> Config::Instance() {
  if (!instance) instance = Load();
  return instance;
}

std::shared_ptr<Config> Config::Load() {
  auto text = BuiltinAssets().Load<TextAsset>(SaveName);
  if (text) return std::make_shared<Config>(RecordIn<Config>(*text));
  LogError("ConfigData is not found.");
  return nullptr;
}

void Config::SetInstance(std::shared_ptr<Config> config) { instance = std::move(config); }

std::string Config::AssetBundlesFullPath() const {
  // With the default settings this gives the persistent folder followed by
  // "/Assets/AssetBundles/Android/".
  return ToPath(AssetBundlesPathType) + "/" + AssetBundlesDirectory + "/" + OS() + "/";
}
std::string Config::AssetBundlesLocalStorePath() const {
  return ToPath(AssetBundlePath::PersistentData) + "/" + AssetBundlesDirectory + "/" + OS() + "/";
}
std::string Config::AssetBundlesStreamingAssetPath() const {
  // No slash at the end, unlike the two above; AssetBundlesStreamingAssetPathForUrl adds it.
  return ToPath(AssetBundlePath::StreamingAsset) + "/" + AssetBundlesDirectory + "/" + OS();
}

}  // namespace Tarsel

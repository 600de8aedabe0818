/*
 * Finds the bundle that holds an asset, brings it and its dependencies up to date, and loads the
 * asset from the opened bundle. The manager answers where an asset is and fetches files; the cache
 * keeps the opened bundles. A damaged download is deleted from the folder, which makes the manager
 * see it as missing and fetch it at the next request.
 */
#include "framework/data/assets/asset_bundle_loader.h"

#include "engine/core/text.h"
#include "engine/io/files.h"
#include "framework/data/config/config.h"

namespace Tarsel {

std::shared_ptr<Bundle> AssetBundleCache::Open(const std::string& name) {
  auto config = Config::Instance();
  auto path = config->AssetBundlesFullPath() + name;
  bool isDownloaded =
      Files::IsPlainName(name) && config->AssetBundlesPathType == AssetBundlePath::PersistentData;
  // Captured by value, because the bundle keeps this callback after Open has returned.
  auto remove = [=] {
    if (isDownloaded) Files::Delete(path);
  };
  auto bundle = Files::IsPlainName(name) ? Bundle::Open(path) : nullptr;
  if (bundle) {
    bundle->OnDamaged = remove;
  } else {
    LogError("not found asset : {}", path);
    remove();
  }
  return bundle;
}

Task<Shared<Bundle>> AssetBundleCache::LoadAsync(std::string name) { co_return Open(name); }

Task<Shared<Bundle>> AssetBundleAssetLoader::OpenCurrentAsync(std::string name) {
  bool isCurrent = co_await _manager->DownloadAsync(name);
  // The download has told of its failure; an older copy will do meanwhile.
  if (!isCurrent && !Files::Exists(Config::Instance()->AssetBundlesFullPath() + name)) co_return nullptr;
  co_return co_await _cache->GetOrLoadAsync(name);
}

Task<AssetRef> AssetBundleAssetLoader::LoadAsync(std::string path, AssetKind kind) {
  if (!co_await _manager->GetAssetBundleListAsync()) {
    LogTrace("Asset bundle list is null");
    co_return nullptr;
  }
  auto found = _manager->GetIncludedAssetBundle(path);
  if (found.BundleName.empty()) {
    LogTrace("Asset bundle not found : {}", path);
    co_return nullptr;
  }
  // Results are ignored: a dependency that can't be had doesn't stop the asset itself from being
  // tried.
  for (auto& name : found.Dependencies) co_await OpenCurrentAsync(name);
  // The key comes from the bundle's own listing, as the requested path may have matched only as an
  // ending or in other letter case.
  auto key = AssetBundleManager::KeyOf(found.AssetName);
  auto bundle = co_await OpenCurrentAsync(found.BundleName);
  auto asset = bundle ? bundle->Load(key, kind) : nullptr;
  // Damage may show only while loading; one second try is made, and its result stands.
  if (!bundle || !bundle->IsDamaged()) co_return asset;
  bundle = co_await OpenCurrentAsync(found.BundleName);  // a fresh copy
  co_return bundle ? bundle->Load(key, kind) : nullptr;
}

Task<> AssetBundleAssetLoader::LoadDependencyData(std::vector<std::string> dependencies) {
  auto table = co_await _manager->GetAssetBundleListAsync();
  if (table)
    co_await LoadDependencies(table, std::make_shared<std::set<std::string>>(), std::move(dependencies));
}

Task<> AssetBundleAssetLoader::LoadDependencies(std::shared_ptr<const AssetBundleList> table, Names loaded,
                                                std::vector<std::string> names) {
  std::vector<Task<>> branches;
  for (auto& name : names) branches.push_back(LoadDependency(table, loaded, name));
  return WhenAll(branches);
}

Task<> AssetBundleAssetLoader::LoadDependency(std::shared_ptr<const AssetBundleList> table, Names loaded,
                                              std::string name) {
  // Entered before the first wait, so bundles that need each other end the recursion: A starts B,
  // and B's request for A returns here.
  if (!loaded->insert(name).second) co_return;
  auto end = ToLower(name);
  auto entry =
      std::find_if(table->begin(), table->end(), [&](auto& bundle) { return bundle.first.ends_with(end); });
  if (entry != table->end()) co_await LoadDependencies(table, loaded, entry->second.Dependencies);
  co_await OpenCurrentAsync(name);
}

}  // namespace Tarsel

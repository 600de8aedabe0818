#include "framework/data/assets/asset_bundle_loader.h"

#include "engine/core/text.h"
#include "engine/io/files.h"
#include "framework/data/config/config.h"

namespace Tarsel {
Task<std::shared_ptr<Bundle>> AssetBundleCache::LoadAsync(std::string name) {
  auto config = Config::Instance();
  auto path = config->AssetBundlesFullPath() + name;
  auto bundle = Files::IsPlainName(name) ? Bundle::Open(path) : nullptr;
  if (bundle) co_return bundle;
  LogError("not found asset : {}", path);
  // A damaged file would count as current for ever.
  if (Files::IsPlainName(name) && config->AssetBundlesPathType == AssetBundlePath::PersistentData)
    Files::Delete(path);
  co_return nullptr;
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
  std::vector<Task<std::shared_ptr<Bundle>>> dependencies;
  for (auto& name : found.Dependencies) co_await _manager->DownloadAsync(name);
  for (auto& name : found.Dependencies) dependencies.push_back(_cache->GetOrLoadAsync(name));
  co_await WhenAll(dependencies);
  co_await _manager->DownloadAsync(found.BundleName);
  auto bundle = co_await _cache->GetOrLoadAsync(found.BundleName);
  co_return bundle ? bundle->Load(AssetBundleManager::KeyOf(found.AssetName), kind) : nullptr;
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
  if (!loaded->insert(name).second) co_return;
  auto end = ToLower(name);
  auto entry =
      std::find_if(table->begin(), table->end(), [&](auto& bundle) { return bundle.first.ends_with(end); });
  if (entry != table->end()) co_await LoadDependencies(table, loaded, entry->second.Dependencies);
  co_await _manager->DownloadAsync(name);
  co_await _cache->GetOrLoadAsync(name);
}

}  // namespace Tarsel

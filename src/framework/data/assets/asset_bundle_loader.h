#pragma once

#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/assets/bundle.h"
#include "framework/data/assets/asset_bundle_manager.h"
#include "framework/data/assets/cache.h"

namespace Tarsel {

// The open bundles by file name. Each stays open until the cache is cleared or a newer version has arrived;
// what was loaded from it stays usable after that.
class AssetBundleCache final : public Cache<Bundle> {
 public:
  // Without keeping it; null where it can't be. A downloaded one that is damaged, now or later, is removed,
  // so that it is fetched again.
  static std::shared_ptr<Bundle> Open(const std::string& name);

 protected:
  bool IsWorthKeeping(const Bundle* bundle) const override {
    return bundle && !bundle->IsDamaged() && !bundle->IsReplaced();
  }
  Task<Shared<Bundle>> LoadAsync(std::string name) override;
  void OnClear(Bundle& bundle) override { bundle.Close(); }
};

// Loads assets out of bundles, which it fetches and opens as they are needed.
class AssetBundleAssetLoader final : public IAssetLoader {
 public:
  AssetBundleAssetLoader(std::shared_ptr<AssetBundleManager> manager, std::shared_ptr<AssetBundleCache> cache)
      : _manager(std::move(manager)), _cache(std::move(cache)) {}
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind kind) override;

  // Makes the named bundles and all they depend on current, and opens them.
  Task<> LoadDependencyData(std::vector<std::string> dependencies);
  void ClearCache() { _cache->ClearAll(); }

 private:
  using Names = std::shared_ptr<std::set<std::string>>;
  Task<Shared<Bundle>> OpenCurrentAsync(std::string name);
  Task<> LoadDependencies(std::shared_ptr<const AssetBundleList> table, Names loaded,
                          std::vector<std::string> names);
  Task<> LoadDependency(std::shared_ptr<const AssetBundleList> table, Names loaded, std::string name);

  std::shared_ptr<AssetBundleManager> _manager;
  std::shared_ptr<AssetBundleCache> _cache;
};

}  // namespace Tarsel

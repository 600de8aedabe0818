#pragma once

#include "framework/data/assets/asset_bundle_loader.h"

namespace Tarsel {

// The asset services of the process. Start-up makes them.
struct AssetServices {
  inline static std::shared_ptr<AssetBundleManager> Bundles;
  inline static std::shared_ptr<AssetBundleCache> BundleCache;
  inline static std::shared_ptr<AssetBundleAssetLoader> BundleLoader;
  // Only what is shipped inside the application.
  inline static std::shared_ptr<IAssetLoader> BuiltinLoader;
  // The shipped assets first, then the bundles.
  inline static std::shared_ptr<IAssetLoader> Loader;
};

}  // namespace Tarsel

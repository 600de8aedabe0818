#pragma once

#include "framework/data/assets/asset_loader.h"
#include "framework/data/util/file_path_util.h"

namespace Tarsel {

// The place among the loaders where an editor would take assets from the sources of the bundles. A player's
// device has no such sources, so every request passes on.
class AssetBundleLocalLoader final : public IAssetLoader {
 public:
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string, AssetKind) override { return Task<AssetRef>::FromResult(nullptr); }

  // "OnDemand\Chara" → "Chara".
  static std::string ToDirectoryKey(const std::string& path) {
    return ReplaceAll(FilePathUtil::ReplaceSeparatorToSlash(path), "OnDemand/", "");
  }
  // "OnDemand/Chara/Hero01.png" → "Chara/Hero01".
  static std::string ToFileKey(const std::string& filePath) {
    auto path = FilePathUtil::ReplaceSeparatorToSlash(filePath);
    auto name = path.substr(path.rfind('/') + 1);
    return ToDirectoryKey(FilePathUtil::GetDirectoryName(path)) + "/" + name.substr(0, name.rfind('.'));
  }
};

}  // namespace Tarsel

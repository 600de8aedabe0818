#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/core/task.h"
#include "framework/framework.h"

namespace Tarsel {

// Gives assets by path, wherever they come from. A miss is null; only real errors throw.
//
//   auto popup = co_await loader->LoadAsync<Template>("Prefabs/UI/Popup/PopupSystem");
class IAssetLoader : public std::enable_shared_from_this<IAssetLoader> {
 public:
  virtual ~IAssetLoader() = default;
  virtual Task<AssetRef> LoadAsync(std::string path, AssetKind kind) = 0;

  template <AssetClass T>
  Task<Shared<T>> LoadAsync(std::string path) {
    co_return std::dynamic_pointer_cast<T>(co_await LoadAsync(std::move(path), T::Kind));
  }
  // The bytes of a text asset.
  Task<std::optional<std::string>> LoadBytesAsync(std::string path);
};

// The assets shipped inside the application, or those of another source that is there at once. Extensions in
// paths are ignored.
class ResourcesAssetLoader final : public IAssetLoader {
 public:
  explicit ResourcesAssetLoader(AssetSource& source = BuiltinAssets()) : _source(source) {}
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind kind) override;

 private:
  AssetSource& _source;
};

// Texts and textures by their whole file names, from "file://" folders or the web.
class FileAssetLoader : public IAssetLoader {
 public:
  explicit FileAssetLoader(std::string basePath) : _basePath(std::move(basePath)) {}
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind kind) override;

 private:
  std::string _basePath;
};

// Files shipped beside the application.
class StreamingAssetsAssetLoader final : public FileAssetLoader {
 public:
  StreamingAssetsAssetLoader();
};

// Asks several loaders in turn.
class MultiAssetLoader final : public IAssetLoader {
 public:
  explicit MultiAssetLoader(std::vector<std::shared_ptr<IAssetLoader>> loaderList)
      : _loaderList(std::move(loaderList)) {}
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind kind) override;

 private:
  std::vector<std::shared_ptr<IAssetLoader>> _loaderList;
};

}  // namespace Tarsel

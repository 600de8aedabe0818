/*
 * Loads plain templates, but holds one path back by a second, so that a request made later can
 * overtake it.
 */
#pragma once

#include "engine/core/task.h"
#include "engine/templates/plain.h"
#include "framework/data/assets/asset_loader.h"

namespace Korvane {

// Makes plain templates. One asset takes its time.
class SlowLoader final : public IAssetLoader {
 public:
  explicit SlowLoader(std::string slowPath) : _slowPath(std::move(slowPath)) {}
  using IAssetLoader::LoadAsync;
  Task<AssetRef> LoadAsync(std::string path, AssetKind kind) override {
    // The whole path has to match; any other goes straight on.
    if (path == _slowPath) co_await Delay(1);
    co_return co_await _assets.LoadAsync(path, kind);
  }

 private:
  std::string _slowPath;
  ResourcesAssetLoader _assets{PlainTemplates()};
};

}  // namespace Korvane

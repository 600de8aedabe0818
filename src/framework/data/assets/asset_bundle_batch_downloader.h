#pragma once

#include <memory>
#include <utility>

#include "framework/data/assets/asset_bundle_manager.h"

namespace Tarsel {

// Fetches all missing bundles before play, a few at a time.
class AssetBundleBatchDownloader : public std::enable_shared_from_this<AssetBundleBatchDownloader> {
 public:
  AssetBundleBatchDownloader(std::shared_ptr<AssetBundleManager> manager, int parallelsCount)
      : _manager(std::move(manager)), _queue(parallelsCount) {}

  // Ends when all have ended and the bundles' contents are known. False when a file is still missing: then
  // the device doesn't count as up to date.
  Task<bool> BatchDownloadAsync(AssetBundleManager::FileSizes files);

  // Files begun, and all of them.
  Stream<std::pair<int, int>> OnCompleteCount() const { return _completeCount.AsStream(); }
  // Bytes received, and all of them.
  Stream<std::pair<float, float>> OnCompleteSize() const { return _completeSize.AsStream(); }
  static float ToMB(float bytes) { return bytes / 1024 / 1024; }

 private:
  struct Batch;
  Task<bool> DownloadOne(std::shared_ptr<Batch> batch, size_t index, std::shared_ptr<RetryQuestion> question);

  std::shared_ptr<AssetBundleManager> _manager;
  MultiFileDownloader _queue;
  Subject<std::pair<int, int>> _completeCount;
  Subject<std::pair<float, float>> _completeSize;
};

}  // namespace Tarsel

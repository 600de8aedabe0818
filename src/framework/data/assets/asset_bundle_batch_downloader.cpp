/*
 * Downloads a list of files through a queue of limited width and adds the progress of each into
 * one total. The downloads share a Batch, in which each writes its own slot. When all have
 * succeeded, the manager records the new overall version and reads the bundles' contents again.
 */
#include "framework/data/assets/asset_bundle_batch_downloader.h"

#include <numeric>

namespace Tarsel {

struct AssetBundleBatchDownloader::Batch {
  AssetBundleManager::FileSizes files;
  std::vector<float> received = std::vector<float>(files.size());  // bytes of each
  float totalSize = 0;
};

Task<bool> AssetBundleBatchDownloader::BatchDownloadAsync(AssetBundleManager::FileSizes files) {
  LogInfo("batch download");
  auto batch = std::make_shared<Batch>(std::move(files));
  std::vector<MultiFileDownloader::DownloadItem> items;
  for (auto& [fileName, size] : batch->files) {
    batch->totalSize += static_cast<float>(size);
    // The size is read before the item goes in, so it is that item's own index, starting at 0.
    items.push_back(
        {fileName, std::bind_front(&AssetBundleBatchDownloader::DownloadOne, this, batch, items.size())});
  }
  if (!co_await _queue.DownloadAsync(std::move(items))) co_return false;
  _manager->BatchCompleted();
  co_await _manager->ReloadAssetBundleInfoAsync();
  co_return true;
}

Task<bool> AssetBundleBatchDownloader::DownloadOne(std::shared_ptr<Batch> batch, size_t index,
                                                   std::shared_ptr<RetryQuestion> question) {
  auto& fileName = batch->files[index].first;
  auto onProgress = [&](float share) {
    batch->received[index] = static_cast<float>(batch->files[index].second) * share;
    _completeSize.Publish(
        {std::accumulate(batch->received.begin(), batch->received.end(), 0.0f), batch->totalSize});
  };
  _completeCount.Publish({static_cast<int>(index) + 1, static_cast<int>(batch->files.size())});
  if (!co_await _manager->DownloadAsync(fileName, onProgress, question)) co_return false;
  // A file that is already current returns true without reporting progress, so its bytes are added
  // here.
  onProgress(1);
  LogTrace("complete:{}", fileName);
  co_return true;
}

}  // namespace Tarsel

#include "framework/data/assets/asset_bundle_batch_downloader.h"

#include "engine/core/loop.h"

namespace Tarsel {

struct AssetBundleBatchDownloader::Batch {
  AssetBundleManager::FileSizes files;
  size_t next = 0;
  int running = 0;
  bool complete = true;
  float totalSize = 0, downloadedSize = 0;
  std::map<std::string, float> downloading;  // bytes that have arrived
  AssetBundleManager::FileSizes ended;

  float ReceivedSize() const {
    float size = downloadedSize;
    for (auto& file : downloading) size += file.second;
    return size;
  }
};

Task<bool> AssetBundleBatchDownloader::BatchDownloadAsync(AssetBundleManager::FileSizes files) {
  LogInfo("batch download");
  auto batch = std::make_shared<Batch>();
  batch->files = std::move(files);
  for (auto& file : batch->files) batch->totalSize += static_cast<float>(file.second);
  StartNext(batch);
  co_await NextFrame();
  while (batch->next < batch->files.size() || batch->running > 0) {
    if (!batch->ended.empty()) {
      Collect(*batch);
      StartNext(batch);
    }
    co_await NextFrame();
  }
  if (batch->complete) _manager->BatchCompleted();
  co_await _manager->ReloadAssetBundleInfoAsync();
  co_return batch->complete;
}

void AssetBundleBatchDownloader::StartNext(const std::shared_ptr<Batch>& batch) {
  while (batch->next < batch->files.size() && static_cast<size_t>(batch->running) < _parallelsCount) {
    auto [fileName, size] = batch->files[batch->next++];
    ++batch->running;
    _completeCount.Publish({static_cast<int>(batch->next), static_cast<int>(batch->files.size())});
    DownloadOne(batch, fileName, size).Forget();
  }
}

void AssetBundleBatchDownloader::Collect(Batch& batch) {
  for (auto& [fileName, size] : std::exchange(batch.ended, {})) {
    LogTrace("complete:{}", fileName);
    batch.downloading.erase(fileName);
    batch.downloadedSize += static_cast<float>(size);
    --batch.running;
  }
}

Task<> AssetBundleBatchDownloader::DownloadOne(std::shared_ptr<Batch> batch, std::string fileName, int size) {
  auto onProgress = [batch, fileName, size, subject = _completeSize](float progress) {
    batch->downloading[fileName] = static_cast<float>(size) * progress;
    subject.Publish({batch->ReceivedSize(), batch->totalSize});
  };
  bool stored = false;
  try {
    stored = co_await _manager->DownloadAsync(fileName, onProgress);
  } catch (const std::exception& error) {
    LogError("Download failed: {}, {}", fileName, error.what());
  }
  batch->complete &= stored;
  batch->ended.emplace_back(fileName, size);
}

}  // namespace Tarsel

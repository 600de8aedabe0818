#include "master/master_updater.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/master_loader.h"

namespace Korvane {
namespace {

constexpr int kParallelDownloads = 3;
constexpr int kAttempts = 3;

// A file is kept under what follows the last slash of its address.
std::string LocalPath(const std::string& name) {
  auto folder = Files::PersistentFolder() + "/" + MasterLoader::DirectoryName;
  return Files::Join(folder, name.substr(name.rfind('/') + 1));
}

}  // namespace

struct MasterUpdater::Download {
  FileList files;
  size_t started = 0;
  size_t finished = 0;
  bool complete = true;
};

MasterUpdater::MasterUpdater(std::function<std::string()> masterUrl, Downloader download)
    : _masterUrl(std::move(masterUrl)), _download(std::move(download)) {
  try {
    if (auto list = Files::Read(LocalPath(MasterListName))) _local = FromMessagePack<FileList>(*list);
  } catch (const FormatError& error) {
    LogError("{}: {}", MasterListName, error.what());
  }
  auto& own = _local[MasterListName];
  LogTrace("local master version : ({}, {})", own.Version, own.Size);
  MasterLoader::Damaged()
      .Subscribe([this](const std::string& table) { Forget(table + ".msgpack"); })
      .AddTo(_subscriptions);
}

double MasterUpdater::GetDownloadSize() const {
  double size = 0;
  for (auto& [name, file] : _needUpdateFiles) size += file.Size;
  return size / 1024 / 1024;
}

Task<std::optional<std::string>> MasterUpdater::DownloadWithRetry(std::string url) {
  return FileDownloader::DownloadBytesAsync(std::move(url), nullptr, true);
}

Task<std::optional<FileList>> MasterUpdater::FetchNewerAsync() {
  auto list = co_await _download(_masterUrl() + MasterListName);
  if (!list) co_return std::nullopt;
  FileList newer;
  try {
    for (auto& [name, file] : FromMessagePack<FileList>(*list)) {
      auto local = _local.Find(name);
      if (!local || local->Version < file.Version) newer[name] = file;
    }
  } catch (const FormatError& error) {
    LogError("{} of the server: {}", MasterListName, error.what());
    co_return std::nullopt;
  }
  co_return newer;
}

Task<bool> MasterUpdater::UpdateMasterListAsync() {
  auto newer = co_await FetchNewerAsync();
  if (!newer) co_return false;
  _needUpdateFiles = std::move(*newer);
  co_return true;
}

Task<> MasterUpdater::DownloadAsync() {
  auto newer = co_await FetchNewerAsync();
  if (!newer) co_return;
  auto download = std::make_shared<Download>();
  download->files = std::move(*newer);
  std::vector<Task<>> queues;
  for (int i = 0; i < kParallelDownloads; ++i) queues.push_back(DownloadQueueAsync(download));
  co_await WhenAll(queues);

  // The version of the whole is only reached with all its parts.
  auto whole = download->files.Find(MasterListName);
  if (whole && download->complete) _local[MasterListName] = *whole;
  SaveList();
  MasterLoader::ClearCacheAll();
}

Task<> MasterUpdater::DownloadQueueAsync(std::shared_ptr<Download> download) {
  while (download->started < download->files.size()) {
    auto [name, file] = download->files.begin()[static_cast<ptrdiff_t>(download->started++)];
    if (name != MasterListName) {
      LogTrace("Download master files : {}, version : ({}, {})", name, file.Version, file.Size);
      if (co_await DownloadFileAsync(name)) {
        _local[name] = file;
      } else {
        download->complete = false;
      }
    }
    ++download->finished;
    _progress.Publish(static_cast<float>(download->finished) / static_cast<float>(download->files.size()));
  }
}

Task<bool> MasterUpdater::DownloadFileAsync(std::string name) {
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    auto bytes = co_await _download(_masterUrl() + name);
    if (!bytes) co_return false;
    try {
      MessagePackReader(MasterLoader::Unwrap(*bytes)).Skip();
      Files::Write(LocalPath(name), *bytes);
      co_return true;
    } catch (const std::exception& error) {
      LogError("{}: {}", name, error.what());
    }
  }
  co_return false;
}

// A table that can't be read has to come again.
void MasterUpdater::Forget(const std::string& name) {
  if (_local.erase(name)) SaveList();
}

void MasterUpdater::SaveList() const { Files::Write(LocalPath(MasterListName), ToMessagePack(_local)); }

}  // namespace Korvane

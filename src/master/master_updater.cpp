#include "master/master_updater.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/master_loader.h"

namespace Korvane {
namespace {

constexpr int kParallelDownloads = 3;
constexpr int kAttempts = 3;

std::string LocalPath(std::string_view name) {
  return Files::Join(Files::PersistentFolder() + "/" + MasterLoader::DirectoryName, name);
}

// A file is kept under what follows the last slash of its address.
std::string LocalName(const std::string& name) { return name.substr(name.rfind('/') + 1); }

std::vector<MasterUpdater::File> ReadList(std::string_view bytes) {
  std::vector<MasterUpdater::File> files;
  MessagePackReader reader(bytes);
  if (reader.SkipNull()) return files;
  for (size_t left = reader.ReadMapSize(); left > 0; --left) {
    auto& file = files.emplace_back();
    file.Name = reader.ReadString();
    if (reader.ReadListSize() != 2) throw FormatError("expected a version and a size");
    reader.Read(TypeOf<int>(), &file.Version);
    reader.Read(TypeOf<int>(), &file.Size);
    if (Files::IsPlainName(LocalName(file.Name))) continue;
    LogError("{}: \"{}\" is no file name", MasterUpdater::MasterListName, file.Name);
    files.pop_back();
  }
  return files;
}

}  // namespace

struct MasterUpdater::Download {
  std::vector<File> files;
  size_t started = 0;
  size_t finished = 0;
  bool complete = true;
};

MasterUpdater::MasterUpdater(std::function<std::string()> masterUrl, Downloader download)
    : _masterUrl(std::move(masterUrl)), _download(std::move(download)) {
  _local[MasterListName] = {MasterListName, 0, 0};
  try {
    if (auto list = Files::Read(LocalPath(MasterListName))) {
      for (auto& file : ReadList(*list)) _local[file.Name] = file;
    }
  } catch (const FormatError& error) {
    LogError("{}: {}", MasterListName, error.what());
  }
  MasterLoader::Damaged()
      .Subscribe([this](const std::string& table) { Forget(table + ".msgpack"); })
      .AddTo(_subscriptions);
  auto& own = _local[MasterListName];
  LogInfo("local master version : ({}, {})", own.Version, own.Size);
}

uint32_t MasterUpdater::GetVersion() const {
  return static_cast<uint32_t>(_local.at(MasterListName).Version);
}

double MasterUpdater::GetDownloadSize() const {
  double size = 0;
  for (auto& file : _needUpdateFiles) size += file.Size;
  return size / 1024 / 1024;
}

// The files to fetch, in the server's order.
Task<std::optional<std::vector<MasterUpdater::File>>> MasterUpdater::FetchNewerAsync() {
  auto list = co_await _download(_masterUrl() + MasterListName);
  if (!list) co_return std::nullopt;
  std::vector<File> newer;
  try {
    newer = ReadList(*list);
  } catch (const FormatError& error) {
    LogError("{} of the server: {}", MasterListName, error.what());
    co_return std::nullopt;
  }
  std::erase_if(newer, [this](const File& file) {
    auto local = _local.find(file.Name);
    return local != _local.end() && local->second.Version >= file.Version;
  });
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
  for (auto& file : download->files) {
    if (file.Name == MasterListName && download->complete) _local[MasterListName] = file;
  }
  SaveList();
  MasterLoader::ClearCacheAll();
}

Task<> MasterUpdater::DownloadQueueAsync(std::shared_ptr<Download> download) {
  while (download->started < download->files.size()) {
    auto file = download->files[download->started++];
    if (file.Name != MasterListName) {
      LogInfo("Download master files : {}, version : ({}, {})", file.Name, file.Version, file.Size);
      if (co_await DownloadFileAsync(file)) {
        _local[file.Name] = file;
      } else {
        download->complete = false;
      }
    }
    ++download->finished;
    _progress.Publish(static_cast<float>(download->finished) / static_cast<float>(download->files.size()));
  }
}

Task<bool> MasterUpdater::DownloadFileAsync(File file) {
  for (int attempt = 0; attempt < kAttempts; ++attempt) {
    auto bytes = co_await _download(_masterUrl() + file.Name);
    if (!bytes) co_return false;
    try {
      MessagePackReader(MasterLoader::Unwrap(*bytes)).Skip();
      Files::Write(LocalPath(LocalName(file.Name)), *bytes);
      co_return true;
    } catch (const std::exception& error) {
      LogError("{}: {}", file.Name, error.what());
    }
  }
  co_return false;
}

// A table that can't be read has to come again.
void MasterUpdater::Forget(const std::string& name) {
  if (_local.erase(name) > 0) SaveList();
}

void MasterUpdater::SaveList() const {
  MessagePackWriter list;
  list.WriteMapSize(_local.size());
  for (auto& [name, file] : _local) {
    list.WriteString(name);
    list.WriteListSize(2);
    list.WriteInt(file.Version);
    list.WriteInt(file.Size);
  }
  Files::Write(LocalPath(MasterListName), list.bytes);
}

}  // namespace Korvane

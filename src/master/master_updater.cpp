#include "master/master_updater.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/master_loader.h"
#include "framework/data/assets/master_table.h"

namespace Korvane {
namespace {

std::string LastPartOf(const std::string& name) { return name.substr(name.rfind('/') + 1); }

// A file is kept under what follows the last slash of its address.
std::string LocalPath(const std::string& name) {
  return Files::Join(Files::PersistentFolder() + "/" + MasterLoader::DirectoryName, LastPartOf(name));
}

std::string TableOf(const std::string& name) {
  auto file = LastPartOf(name);
  return file.substr(0, file.rfind('.'));
}

// Throws unless its rows fit their record. A newer server may offer tables that this client doesn't know.
void CheckTable(const std::string& name, const std::string& fileBytes) {
  auto bytes = MasterLoader::Unwrap(fileBytes);
  if (auto* info = MasterInfo::Find(TableOf(name)))
    MasterTable table(bytes, *info);
  else
    MessagePackReader(bytes).Skip();
}

}  // namespace

MasterUpdater::MasterUpdater(std::function<std::string()> masterUrl) : _masterUrl(std::move(masterUrl)) {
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

FileList MasterUpdater::NewerOf(const FileList& offered) const {
  FileList newer;
  for (auto& [name, file] : offered) {
    if (!Files::IsInnerPath(name)) {
      LogError("not the name of a table: \"{}\"", name);
      continue;
    }
    auto* local = _local.Find(name);
    bool isBundled = std::ranges::count(BundledTables, TableOf(name)) > 0;
    bool isHere =
        local && (name == MasterListName || isBundled || Files::Size(LocalPath(name)) == local->Size);
    if (!isHere || local->Version < file.Version) newer[name] = file;
  }
  return newer;
}

Task<std::optional<FileList>> MasterUpdater::FetchNewerAsync() {
  std::optional<FileList> newer;
  co_await FileDownloader::DownloadAsync(
      {.url = _masterUrl() + MasterListName,
       .accept = [&](const std::string& bytes) { newer = NewerOf(FromMessagePack<FileList>(bytes)); },
       .question = std::make_shared<RetryQuestion>()});
  co_return newer;
}

Task<bool> MasterUpdater::UpdateMasterListAsync() {
  auto newer = co_await FetchNewerAsync();
  if (!newer) co_return false;
  _needUpdateFiles = std::move(*newer);
  co_return true;
}

Task<bool> MasterUpdater::DownloadAsync() {
  auto newer = co_await FetchNewerAsync();
  if (!newer) co_return false;
  std::vector<MultiFileDownloader::DownloadItem> items;
  for (auto& [name, file] : *newer)
    if (name != MasterListName)
      items.push_back({name, std::bind_front(&MasterUpdater::DownloadFileAsync, this, name, file)});
  bool isComplete = co_await _queue.DownloadAsync(std::move(items));

  // The version of the whole is only reached with all its parts.
  if (auto* whole = newer->Find(MasterListName); whole && isComplete) _local[MasterListName] = *whole;
  MasterLoader::ClearCacheAll();
  SaveList();
  co_return isComplete;
}

Task<bool> MasterUpdater::DownloadFileAsync(std::string name, ListedFile file,
                                            std::shared_ptr<RetryQuestion> question) {
  LogTrace("Download master files : {}, version : ({}, {})", name, file.Version, file.Size);
  auto store = [=, this](const std::string& bytes) {
    CheckTable(name, bytes);
    Files::Write(LocalPath(name), bytes);
    // One of another size isn't the listed one yet: see AssetBundleManager. It is asked for again at the next start.
    _local[name] = {.Version = std::ssize(bytes) == file.Size ? file.Version : 0, .Size = file.Size};
  };
  return FileDownloader::DownloadAsync(
      {.url = _masterUrl() + name, .listedSize = file.Size, .accept = store, .question = question});
}

// A table that can't be read has to come again, from the server or out of its bundle.
void MasterUpdater::Forget(const std::string& name) {
  Files::Delete(LocalPath(name));
  for (auto& [listed, file] : FileList(_local))
    if (LastPartOf(listed) == name && _local.erase(listed)) SaveList();
}

void MasterUpdater::SaveList() const {
  try {
    Files::Write(LocalPath(MasterListName), ToMessagePack(_local));
  } catch (const FileError& error) {
    LogError("{}", error.what());  // what it doesn't tell of is fetched again at the next start
  }
}

}  // namespace Korvane

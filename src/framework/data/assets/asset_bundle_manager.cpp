/*
 * Compares the files this device has, kept in _downloadedItems and in a file of their own, with
 * those the server lists, and fetches the difference. An update takes the server's list, drops
 * outdated entries and then works out what is missing; a download enters its file in the books
 * once it is checked. The entry under ResourceListName is special: it holds the version of the
 * whole set, which is written when a batch has succeeded. A second part reads the bundle info and
 * builds the lookups from asset paths to bundles.
 */
#include "framework/data/assets/asset_bundle_manager.h"

#include "engine/assets/bundle.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/assets/asset_bundle_batch_downloader.h"
#include "framework/data/config/config.h"

namespace Tarsel {
namespace {

constexpr int ShippedSize = 100;  // bundles shipped with the application are listed with this size

// A list's entries, without names that would lead out of their folder.
template <class T>
OrderedMap<std::string, T> ReadFileList(std::string_view bytes) {
  OrderedMap<std::string, T> files;
  for (auto& [name, file] : FromMessagePack<OrderedMap<std::string, T>>(bytes)) {
    if (Files::IsPlainName(name))
      files[name] = file;
    else
      LogError("not the name of a file: \"{}\"", name);
  }
  return files;
}

// "Assets/AssetBundles/OnDemand/Chara/Hero01.png" → "Assets/AssetBundles/Chara/Hero01".
std::string PathOf(const std::string& assetName) {
  return AssetPathOf(ReplaceAll(assetName, "OnDemand/", ""));
}

bool IsStreaming() { return Config::Instance()->AssetBundlesPathType == AssetBundlePath::StreamingAsset; }

}  // namespace

std::string AssetBundleManager::KeyOf(const std::string& assetName) {
  auto path = PathOf(assetName);
  auto folder = Config::Instance()->AssetBundlesDirectory + "/";
  // With the folder "Assets/AssetBundles", "Assets/AssetBundles/Chara/Hero01" gives
  // "Chara/Hero01"; a path outside the folder stays whole.
  return path.starts_with(folder) ? path.substr(folder.size()) : path;
}

AssetBundleManager::AssetBundleManager(std::string url, std::string local)
    : _resourceUrl(std::move(url)), _localPath(std::move(local)) {
  auto bytes = Files::Read(_localPath + ResourceListName);
  if (!bytes) return;
  LogTrace("Loading local resource list : {}{}", _localPath, ResourceListName);
  try {
    // Assigned only when the whole list could be read; otherwise the books stay empty and the
    // version is 0, as on a new device.
    _downloadedItems = ReadFileList<int>(*bytes);
  } catch (const FormatError& error) {
    LogError("The local resource list can't be read; all files are fetched anew: {}", error.what());
  }
}

void AssetBundleManager::SetUrl(std::string url) {
  if (url == _resourceUrl) return;
  _resourceUrl = std::move(url);
  _serverItems.reset();
  _needUpdateFiles.clear();
}

uint32_t AssetBundleManager::GetVersion() const {
  auto* version = _downloadedItems.Find(ResourceListName);
  return version ? static_cast<uint32_t>(*version) : 0;
}

Stream<bool> AssetBundleManager::IsDownloading() const {
  return _downloadingCount.AsStream().Map([](int count) { return count > 0; });
}

Task<bool> AssetBundleManager::UpdateResourceListAsync(uint32_t) {
  if (std::exchange(_initialized, true) && _downloadedItems.contains(ResourceListName))
    LogTrace("Local resource version : {}", GetVersion());
  if (IsStreaming()) {
    LogTrace("{} auto generate for StreamingAsset Mode", ResourceListName);
    _serverItems.emplace();
    auto config = Config::Instance();
    co_await LoadAssetBundleInfoAsync(config->AssetBundlesStreamingAssetPathForUrl() +
                                      config->AssetBundleInfoFileName);
    if (!_assetBundleList) co_return true;  // none are shipped
    ListShippedBundles();
  } else if (bool isNeeded = !_serverItems && GetVersion() == 0; !co_await FetchServerListAsync(isNeeded)) {
    LogWarning("{} not found.", ResourceListName);
    co_return !isNeeded;
  }
  // Must come before the missing files are counted: GetNeedUpdateFiles looks at the books, not at
  // versions, so an outdated file counts as missing once its entry is gone.
  Prune();
  _needUpdateFiles = GetNeedUpdateFiles();
  co_return true;
}

// An earlier server list survives a damaged answer, because ReadFileList throws before the
// assignment.
Task<bool> AssetBundleManager::FetchServerListAsync(bool isNeeded) {
  return FileDownloader::DownloadAsync(
      {.url = _resourceUrl + ResourceListName,
       .accept = [this](const std::string& bytes) { _serverItems = ReadFileList<ListedFile>(bytes); },
       .question = isNeeded ? std::make_shared<RetryQuestion>() : nullptr});
}

Task<bool> AssetBundleManager::TestDownloadAsync() {
  co_await UpdateResourceListAsync();
  auto files = GetNeedUpdateFiles();
  if (files.empty()) {
    LogInfo("Resource updated.");
    co_return false;
  }
  co_await std::make_shared<AssetBundleBatchDownloader>(shared_from_this(), 4)->BatchDownloadAsync(files);
  co_return true;
}

void AssetBundleManager::ListShippedBundles() {
  for (auto& [name, data] : *_assetBundleList) {
    LogTrace("virtual add : {}", name);
    (*_serverItems)[name].Size = ShippedSize;
  }
  (*_serverItems)[Config::Instance()->AssetBundleInfoFileName].Size = ShippedSize;
}

// The books alone don't tell: a file may have been removed since.
bool AssetBundleManager::IsCurrent(const std::string& fileName, const ListedFile& listed) const {
  auto* version = _downloadedItems.Find(fileName);
  // A newer version than the listed one counts as current too: with 5 listed, 7 passes and 4
  // doesn't.
  if (!version || *version < listed.Version) return false;
  return fileName == ResourceListName || IsStreaming() || Files::Exists(_localPath + fileName);
}

// A list can be there before its files, and a cache in between can go on giving out the older ones. What came then
// will do until the next start. So will a file that was cut off since: it is opened as if it weren't there.
bool AssetBundleManager::IsAsListed(const std::string& fileName, const ListedFile& listed) const {
  // The entry must exist, so IsCurrent has to be asked first. After that the size is compared only
  // for an equal version, since a newer file may rightly have another size.
  return fileName == ResourceListName || IsStreaming() || *_downloadedItems.Find(fileName) > listed.Version ||
         Files::Size(_localPath + fileName) == listed.Size;
}

void AssetBundleManager::Prune() {
  // A copy, since entries are erased from the original inside the loop.
  auto downloaded = _downloadedItems;
  for (auto& [fileName, version] : downloaded) {
    auto* listed = _serverItems->Find(fileName);
    if (listed && IsCurrent(fileName, *listed) && IsAsListed(fileName, *listed)) continue;
    // The file under the list's own name is the saved books themselves, so only its entry goes;
    // the version is then 0 until a batch completes.
    if (fileName != ResourceListName) Files::Delete(_localPath + fileName);
    _downloadedItems.erase(fileName);
  }
  if (_downloadedItems.size() == downloaded.size()) return;
  SaveList();
  // Films are played from copies of what is in the bundles, which are quickly made anew.
  for (auto& file : Files::List(_localPath))
    if (file.ends_with(".mp4")) Files::Delete(_localPath + file);
}

AssetBundleManager::FileSizes AssetBundleManager::GetNeedUpdateFiles() const {
  FileSizes files;
  if (!_serverItems) return files;
  for (auto& [fileName, listed] : *_serverItems)
    if (!_downloadedItems.contains(fileName) && ToLower(fileName).find("ondemand") == std::string::npos)
      files.emplace_back(fileName, listed.Size);
  return files;
}

double AssetBundleManager::GetDownloadSize() const {
  // A double, so that the sum can't overflow as an int would; 3145728 bytes give 3. The files are
  // those of the last update, so the result doesn't shrink as they arrive.
  double size = 0;
  for (auto& file : _needUpdateFiles) size += file.second;
  return size / 1024 / 1024;
}

Task<bool> AssetBundleManager::DownloadAsync(std::string fileName, std::function<void(float)> onProgress,
                                             std::shared_ptr<RetryQuestion> question) {
  // The server's list may name itself and so be part of a batch; its version is entered by
  // BatchCompleted, not by a download.
  if (fileName == ResourceListName) co_return true;
  bool isUnderWay = _loadings.contains(fileName);
  co_await Until([&] { return !_loadings.contains(fileName); });
  auto* found = _serverItems ? _serverItems->Find(fileName) : nullptr;
  if (!found) co_return false;
  // A copy, because an update or SetUrl may replace the list while this download waits.
  auto listed = *found;
  if (IsCurrent(fileName, listed)) co_return true;
  if (isUnderWay) co_return false;  // whoever fetched it has given up, and the player isn't asked twice

  // Nothing waits between the check above and this entry, so a second request for the file finds
  // it and waits instead of fetching it twice.
  _loadings.insert(fileName);
  _downloadingCount.Set(_downloadingCount.Value() + 1);
  // Runs however the coroutine ends, also by an exception; a name left in _loadings would keep
  // later requests waiting for ever.
  ScopedSubscription running = Subscription::FromAction([&] {
    _downloadingCount.Set(_downloadingCount.Value() - 1);
    _loadings.erase(fileName);
  });
  bool stored = co_await FileDownloader::DownloadAsync(
      {.url = _resourceUrl + fileName,
       .localPath = _localPath + fileName,
       .listedSize = listed.Size,
       .onProgress = std::move(onProgress),
       .accept = [&](const std::string&) { CheckStoredFile(fileName); },
       .question = std::move(question)});
  // Where the list is gone or no longer names the file, it isn't entered. The version is the one
  // listed at the start: if the list has gone from 5 to 6 meanwhile, the books say 5 and the file
  // is fetched again.
  if (stored && _serverItems && _serverItems->contains(fileName))
    UpdateDownloadInfo(fileName, listed.Version);
  co_return stored;
}

void AssetBundleManager::CheckStoredFile(const std::string& fileName) const {
  auto path = _localPath + fileName;
  if (fileName == Config::Instance()->AssetBundleInfoFileName)
    FromMessagePack<AssetBundleList>(Files::Read(path).value_or(""));
  else
    Bundle::Check(path);
}

void AssetBundleManager::UpdateDownloadInfo(const std::string& fileName, int versionNum) {
  _downloadedItems[fileName] = versionNum;
  // Saved after each file, so that a batch broken off half-way goes on with what is left.
  SaveList();
}

void AssetBundleManager::SaveList() const {
  try {
    Files::Write(_localPath + ResourceListName, ToMessagePack(_downloadedItems));
  } catch (const FileError& error) {
    LogError("{}", error.what());  // what it doesn't tell of is fetched again at the next start
  }
}

void AssetBundleManager::BatchCompleted() {
  if (auto* listed = _serverItems ? _serverItems->Find(ResourceListName) : nullptr)
    UpdateDownloadInfo(ResourceListName, listed->Version);
}

Task<> AssetBundleManager::ReloadAssetBundleInfoAsync() {
  auto fileName = Config::Instance()->AssetBundleInfoFileName;
  co_await DownloadAsync(fileName);
  co_await LoadAssetBundleInfoAsync(_localPath + fileName);
}

Task<> AssetBundleManager::LoadAssetBundleInfoAsync(std::string path) {
  auto bytes = co_await _fileLoader->LoadBytesAsync(path);
  if (!bytes) {
    LogTrace("Asset bundle info not found : {}", path);
    co_return;
  }
  std::shared_ptr<const AssetBundleList> list;
  try {
    list = std::make_shared<AssetBundleList>(FromMessagePack<AssetBundleList>(*bytes));
  } catch (const FormatError& error) {
    LogError("Asset bundle info can't be read and is fetched anew : {}, {}", path, error.what());
    // Without its entry the file isn't current, so the next DownloadAsync fetches it even though a
    // copy exists.
    _downloadedItems.erase(Config::Instance()->AssetBundleInfoFileName);
    co_return;
  }
  _assetBundleList = list;
  // Both lookups name bundles of this list, so they change together with it;
  // GetIncludedAssetBundle relies on finding each name there.
  _pathDataCache.clear();
  _lowerPaths.clear();
  for (auto& [name, data] : *list)
    for (auto& assetName : data.Assets) {
      // The first bundle to list a key keeps it; paths that differ only in their extension share a
      // key.
      _pathDataCache.try_emplace(KeyOf(assetName), name, assetName);
      _lowerPaths.emplace_back(ToLower(PathOf(assetName)), PathData{name, assetName});
    }
}

Task<std::shared_ptr<const AssetBundleList>> AssetBundleManager::GetAssetBundleListAsync() {
  if (!_assetBundleList) co_await ReloadAssetBundleInfoAsync();
  co_return _assetBundleList;
}

IncludedAssetBundle AssetBundleManager::GetIncludedAssetBundle(std::string path) const {
  if (!_assetBundleList) return {};
  std::replace(path.begin(), path.end(), '\\', '/');
  auto included = [this](const PathData& data) -> IncludedAssetBundle {
    return {data.assetBundleName, _assetBundleList->Find(data.assetBundleName)->Dependencies, data.assetName};
  };
  if (auto found = _pathDataCache.find(path); found != _pathDataCache.end()) return included(found->second);
  LogTrace("GetIncludedAssetBundle Fetching path cache data failed : {}", path);
  // The slow way, for other letter case or a partial path: "chara/hero01" is the end of
  // "assets/assetbundles/chara/hero01". The first in the order of the list wins.
  auto end = ToLower(path);
  for (auto& [lowerPath, data] : _lowerPaths)
    if (lowerPath.ends_with(end)) return included(data);
  return {};
}

}  // namespace Tarsel

#pragma once

#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "framework/data/assets/asset_loader.h"
#include "framework/data/assets/file_downloader.h"

namespace Tarsel {

// What a bundle holds and which others it needs.
struct AssetBundleData {
  FIELDS((std::vector<std::string>, Assets), (std::vector<std::string>, Dependencies))
};
// By the bundles' file names.
using AssetBundleList = OrderedMap<std::string, AssetBundleData>;

// Where an asset is. The bundle's name is empty where nobody knows it.
struct IncludedAssetBundle {
  std::string BundleName;
  std::vector<std::string> Dependencies;
  std::string AssetName;  // as the bundle lists it
};

// Keeps the books on the asset bundles: which the content server offers, which this device has, which must be
// fetched, and what is in them.
class AssetBundleManager : public std::enable_shared_from_this<AssetBundleManager> {
 public:
  using FileSizes = std::vector<std::pair<std::string, int>>;
  inline static const std::string ResourceListName = "ResourceList.msgpack";

  // The address and the folder that the files' names are added to; both end with a slash.
  AssetBundleManager(std::string url, std::string local);

  // Another address, whose files aren't known yet. Downloads that run go on.
  void SetUrl(std::string url);
  // The version of all files together, as the last complete download left it.
  uint32_t GetVersion() const;
  // Asks the server for its list and drops outdated files. Without the list, what was known before stays;
  // a device that knows nothing yet asks the player, and returns false when he gives up.
  Task<bool> UpdateResourceListAsync(uint32_t serverVersion = 0);
  // What must be fetched before play, as the last update found it; files "on demand" are fetched on first
  // use.
  const FileSizes& NeedUpdateFiles() const { return _needUpdateFiles; }
  FileSizes GetNeedUpdateFiles() const;
  // In megabytes.
  double GetDownloadSize() const;

  // Fetches a file that is missing or outdated. True when the device has the current one.
  Task<bool> DownloadAsync(std::string fileName, std::function<void(float)> onProgress = nullptr,
                           std::shared_ptr<RetryQuestion> question = std::make_shared<RetryQuestion>());
  Stream<bool> IsDownloading() const;
  void UpdateDownloadInfo(const std::string& fileName, int versionNum);
  // Every file of the server's list is here.
  void BatchCompleted();
  // For developers: everything that is missing, without a screen. False where nothing was.
  Task<bool> TestDownloadAsync();

  // Null where it can't be had.
  Task<std::shared_ptr<const AssetBundleList>> GetAssetBundleListAsync();
  Task<> ReloadAssetBundleInfoAsync();
  // The path without extension, such as "Chara/Hero01".
  IncludedAssetBundle GetIncludedAssetBundle(std::string path) const;
  // That path, of an asset as a bundle lists it: "Assets/AssetBundles/OnDemand/Chara/Hero01.png".
  static std::string KeyOf(const std::string& assetName);

 private:
  struct PathData {
    std::string assetBundleName, assetName;
  };

  bool IsCurrent(const std::string& fileName, const ListedFile& listed) const;
  bool IsAsListed(const std::string& fileName, const ListedFile& listed) const;
  Task<bool> FetchServerListAsync(bool isNeeded);
  void CheckStoredFile(const std::string& fileName) const;
  void Prune();
  void SaveList() const;
  void ListShippedBundles();
  Task<> LoadAssetBundleInfoAsync(std::string path);

  std::string _resourceUrl, _localPath;
  std::shared_ptr<FileAssetLoader> _fileLoader = std::make_shared<FileAssetLoader>("file://");
  std::shared_ptr<const AssetBundleList> _assetBundleList;
  std::unordered_map<std::string, PathData> _pathDataCache;
  std::vector<std::pair<std::string, PathData>> _lowerPaths;  // of all assets, in the order of the list
  OrderedMap<std::string, int> _downloadedItems;
  std::optional<FileList> _serverItems;
  FileSizes _needUpdateFiles;
  std::set<std::string> _loadings;
  Property<int> _downloadingCount;
  bool _initialized = false;
};

}  // namespace Tarsel

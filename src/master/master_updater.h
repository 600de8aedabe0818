#pragma once

#include "framework/data/assets/file_downloader.h"
#include "framework/framework.h"

namespace Korvane {

// Keeps the files of the master tables in step with those on the content server. Both sides have a list of
// files with their versions, which names itself with the version of the whole.
class MasterUpdater {
 public:
  static constexpr auto MasterListName = "MasterList.msgpack";

  // Fetches one file; nothing when the player gave up on it.
  using Downloader = std::function<Task<std::optional<std::string>>(std::string url)>;

  // `masterUrl` ends with a slash.
  explicit MasterUpdater(std::function<std::string()> masterUrl, Downloader download = &DownloadWithRetry);

  uint32_t GetVersion() const { return static_cast<uint32_t>(_local.Find(MasterListName)->Version); }
  bool IsNeedUpdate(uint32_t version) const { return GetVersion() < version; }

  // Compares the lists. False where the server's can't be had: what was known before stays.
  Task<bool> UpdateMasterListAsync();
  // What the last comparison found missing here or newer there.
  const FileList& NeedUpdateFiles() const { return _needUpdateFiles; }
  double GetDownloadSize() const;  // in MB

  // Fetches those files, three at a time, and drops every loaded table. A file that doesn't arrive whole is
  // fetched again, at most twice; one that still doesn't keeps its old content and version, so that the next
  // comparison finds it.
  Task<> DownloadAsync();
  // Files done, from 0 to 1.
  Stream<float> OnProgress() const { return _progress.AsStream(); }

 private:
  struct Download;

  static Task<std::optional<std::string>> DownloadWithRetry(std::string url);
  Task<std::optional<FileList>> FetchNewerAsync();
  Task<> DownloadQueueAsync(std::shared_ptr<Download> download);
  Task<bool> DownloadFileAsync(std::string name);
  void Forget(const std::string& name);
  void SaveList() const;

  std::function<std::string()> _masterUrl;
  Downloader _download;
  FileList _local;
  FileList _needUpdateFiles;
  Subject<float> _progress;
  Subscriptions _subscriptions;
};

}  // namespace Korvane

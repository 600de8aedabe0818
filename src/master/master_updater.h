#pragma once

#include "framework/data/assets/file_downloader.h"
#include "framework/framework.h"

namespace Korvane {

// Keeps the files of the master tables in step with those on the content server. Both sides have a list of
// files with their versions, which names itself with the version of the whole.
class MasterUpdater {
 public:
  static constexpr auto MasterListName = "MasterList.msgpack";
  // Tables that also come with the asset bundles, from where they are copied again, whatever becomes of their
  // files.
  static constexpr std::array<std::string_view, 2> BundledTables{"MissileMaster", "MissileScriptMaster"};

  // `masterUrl` ends with a slash.
  explicit MasterUpdater(std::function<std::string()> masterUrl);

  uint32_t GetVersion() const { return static_cast<uint32_t>(_local.Find(MasterListName)->Version); }
  bool IsNeedUpdate(uint32_t version) const { return GetVersion() < version; }

  // Compares the lists. False where the server's can't be had: what was known before stays.
  Task<bool> UpdateMasterListAsync();
  // What the last comparison found missing here or newer there.
  const FileList& NeedUpdateFiles() const { return _needUpdateFiles; }
  double GetDownloadSize() const;  // in MB

  // Fetches those files, three at a time, and drops every loaded table. False when the player has given up: a
  // file that hasn't arrived sound keeps its old content and version, so that the next comparison finds it.
  Task<bool> DownloadAsync();
  // Files done, from 0 to 1.
  Stream<float> OnProgress() const { return _queue.OnProgress(); }

 private:
  Task<std::optional<FileList>> FetchNewerAsync();
  FileList NewerOf(const FileList& offered) const;
  Task<bool> DownloadFileAsync(std::string name, ListedFile file, std::shared_ptr<RetryQuestion> question);
  void Forget(const std::string& name);
  void SaveList() const;

  std::function<std::string()> _masterUrl;
  FileList _local;
  FileList _needUpdateFiles;
  MultiFileDownloader _queue{3};
  Subscriptions _subscriptions;
};

}  // namespace Korvane

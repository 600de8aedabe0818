#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/core/stream.h"
#include "framework/data/network/error.h"

namespace Tarsel {

// The files that a content server offers, by name.
struct ListedFile {
  FIELDS((int, Version), (int, Size))
  friend bool operator==(const ListedFile&, const ListedFile&) = default;
};
using FileList = OrderedMap<std::string, ListedFile>;

// Whether to try again after a failure, asked for all the downloads that share it: those that fail while it
// is open share the answer, and after a "no" it isn't asked again.
class RetryQuestion {
 public:
  // False too where there is nobody to ask.
  Task<bool> AskAsync(Error error);
  bool WasDeclined() const;

 private:
  std::optional<Task<bool>> _answer;
};

// One file that is wanted.
struct Download {
  std::string url;
  std::string localPath;   // without one it comes into memory
  int64_t listedSize = 0;  // one that is much longer is a failure
  std::function<void(float)> onProgress;
  // Takes what has arrived in memory, or looks at the stored file. It throws where that isn't sound: the file
  // is then removed and fetched again, twice before it counts as a failure.
  std::function<void(const std::string& bytes)> accept;
  std::shared_ptr<RetryQuestion> question;  // without one, nobody is asked
};

// Content files by HTTP.
struct FileDownloader {
  // Asked after a failure whether to try again. Without it, nobody is asked.
  inline static RetryConfirmErrorHandler RetryConfirm;

  // Until it has arrived whole, or nobody wants to go on.
  static Task<bool> DownloadAsync(Download download);
  // Replaces the file at `localPath` by a whole new one, or returns false and changes nothing.
  static Task<bool> DownloadAsync(std::string url, std::string localPath,
                                  std::function<void(float)> onProgress, bool showRetryDlg);
  // The same into memory; nothing after a failure.
  static Task<std::optional<std::string>> DownloadBytesAsync(std::string url,
                                                             std::function<void(float)> onProgress,
                                                             bool showRetryDlg);
};

// The queue of downloads: many files, a few at a time. After the player's first "no" it begins no further
// one.
class MultiFileDownloader {
 public:
  struct DownloadItem {
    std::string File;
    // True when the file has arrived. What it throws is a failure that the player is asked about.
    std::function<Task<bool>(std::shared_ptr<RetryQuestion>)> Fetch;
  };

  explicit MultiFileDownloader(int count) : _maxCount(std::max(count, 1)) {}

  // Ends when all that were begun have ended. True when everything has arrived.
  Task<bool> DownloadAsync(std::vector<DownloadItem> items) const;
  // Each is stored in that folder under the last part of its address.
  Task<bool> DownloadAsync(std::vector<std::string> urls, std::string localPath) const;
  // Ended ones of all, from 0 to 1.
  Stream<float> OnProgress() const { return _progress.AsStream(); }

 private:
  int _maxCount;
  Subject<float> _progress;
};

}  // namespace Tarsel

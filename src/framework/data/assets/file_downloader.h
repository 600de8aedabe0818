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
};
using FileList = OrderedMap<std::string, ListedFile>;

// Content files by HTTP.
struct FileDownloader {
  // Asked after a failure whether to try again. Without it, nobody is asked.
  inline static RetryConfirmErrorHandler RetryConfirm;

  // Replaces the file at `localPath` by a whole new one, or returns false and changes nothing. A body shorter
  // than `leastSize` is a failure too.
  static Task<bool> DownloadAsync(std::string url, std::string localPath,
                                  std::function<void(float)> onProgress, bool showRetryDlg,
                                  int64_t leastSize = 0);
  // The same into memory; nothing after a failure.
  static Task<std::optional<std::string>> DownloadBytesAsync(std::string url,
                                                             std::function<void(float)> onProgress,
                                                             bool showRetryDlg);
};

// Downloads many files into one folder, a few at a time.
class MultiFileDownloader {
 public:
  explicit MultiFileDownloader(int count) : _maxCount(std::max(count, 1)) {}

  // Each is stored under the last part of its address. Ends when all have ended; returns the names of those
  // that failed. `localPath` ends with a slash.
  Task<std::vector<std::string>> DownloadAsync(std::vector<std::string> urls, std::string localPath);
  // Ended ones of all, from 0 to 1.
  Stream<float> OnProgress() const { return _progress.AsStream(); }

 private:
  int _maxCount;
  Subject<float> _progress;
};

}  // namespace Tarsel

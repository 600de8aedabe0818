/*
 * Downloads files to disk or into memory, one by one or as a queue. A download passes through
 * FetchSound, which repeats damaged arrivals by itself, and then through a loop that asks the
 * RetryQuestion before starting over. In a queue several lanes draw from one shared QueuedFiles
 * and share one question, so a single "no" keeps them from beginning further files.
 */
#include "framework/data/assets/file_downloader.h"

#include "engine/io/files.h"
#include "engine/io/http.h"

namespace Tarsel {
namespace {

// From the web, or from the files shipped with the application.
Task<HttpReply> Fetch(HttpRequest request) {
  if (!request.url.starts_with(Files::ShippedFolder())) return SendHttp(std::move(request));
  auto bytes = Files::Read(request.url);
  // A missing shipped file looks like a failed web request, so callers need no case of their own
  // for it.
  if (!bytes) return Task<HttpReply>::FromResult(HttpReply{.status = 404, .error = "no such file"});
  if (request.file.empty())
    return Task<HttpReply>::FromResult(HttpReply{.status = 200, .body = std::move(*bytes)});
  Files::Write(request.file, *bytes);
  return Task<HttpReply>::FromResult(HttpReply{.status = 200});
}

// The reason why what has arrived isn't sound; empty where it is.
std::string FaultOf(const Download& download, const std::string& bytes) {
  try {
    if (download.accept) download.accept(bytes);
    return "";
  } catch (const std::exception& error) {
    // A damaged file must not stay behind, where it could be taken for a whole one.
    if (!download.localPath.empty()) Files::Delete(download.localPath);
    return fmt::format("it is damaged: {}", error.what());
  }
}

Task<HttpReply> FetchSound(Download download) {
  constexpr int attempts = 3;
  // The listed size is added to the usual limit, so a large listed file is let through, and one
  // without a listed size (0) gets the usual limit.
  HttpRequest request{.url = download.url,
                      .file = download.localPath,
                      .onProgress = download.onProgress,
                      .maxSize = download.listedSize + HttpRequest::usualMaxSize};
  for (int attempt = 1;; ++attempt) {
    if (request.file.empty()) LogTrace("download : {}", request.url);
    auto reply = co_await Fetch(request);
    // A failed request goes back at once; the three attempts are for data that arrived but was
    // refused by `accept`.
    if (!reply.Good()) co_return reply;
    reply.error = FaultOf(download, reply.body);
    if (reply.Good() || attempt == attempts) co_return reply;
    LogWarning("{} is fetched again: {}", request.url, reply.error);
  }
}

std::shared_ptr<RetryQuestion> QuestionIf(bool isAllowed) {
  return isAllowed ? std::make_shared<RetryQuestion>() : nullptr;
}

// What the lanes of one queue share.
struct QueuedFiles {
  // The counters keep to arrived ≤ ended ≤ begun ≤ items.size(): a file is begun when a lane takes
  // it, ended whatever its outcome, and arrived on success.
  std::vector<MultiFileDownloader::DownloadItem> items;
  Subject<float> progress;
  std::shared_ptr<RetryQuestion> question = std::make_shared<RetryQuestion>();
  size_t begun = 0, ended = 0, arrived = 0;
};

Task<bool> FetchItem(MultiFileDownloader::DownloadItem item, std::shared_ptr<RetryQuestion> question) {
  while (true) {
    // Declared outside the try because a handler may not contain co_await: the message is carried
    // out of it, and the question is asked below.
    Error error;
    try {
      co_return co_await item.Fetch(question);
    } catch (const Cancelled&) {
      // Cancelling has to pass through, or the handler below would ask the player about it as a
      // failure.
      throw;
    } catch (const std::exception& failure) {  // no usable name or address, or a full disk
      error.Message = failure.what();
    }
    LogError("Download failed: {}, {}", item.File, error.Message);
    if (!co_await question->AskAsync(error)) co_return false;
  }
}

// Takes one file after the other.
Task<> RunLane(std::shared_ptr<QueuedFiles> queue) {
  while (queue->begun < queue->items.size() && !queue->question->WasDeclined()) {
    // The index is counted up before the lane first waits, so a lane that runs meanwhile takes the
    // next file.
    auto& item = queue->items[queue->begun++];
    if (co_await FetchItem(item, queue->question)) {
      ++queue->arrived;
      LogTrace("download complete : {}", item.File);
    }
    // Failed files count too: with 4 files, 2 arrived and 1 failed, this gives 0.75.
    queue->progress.Publish(static_cast<float>(++queue->ended) / static_cast<float>(queue->items.size()));
  }
}

}  // namespace

Task<bool> RetryQuestion::AskAsync(Error error) {
  auto confirm = FileDownloader::RetryConfirm;
  if (!confirm) return Task<bool>::FromResult(false);
  // A new question is opened when there was none or the last was answered "yes". While one is
  // open, a second failure gets the same task, and its own error isn't shown; after a "no" the old
  // answer is given again.
  if (!_answer || (_answer->Done() && !WasDeclined())) _answer = confirm(std::move(error));
  return *_answer;
}

bool RetryQuestion::WasDeclined() const {
  // A question that was cancelled counts as a "no"; one still open doesn't.
  return _answer && _answer->Done() && (_answer->WasCancelled() || !Task(*_answer).Get());
}

Task<bool> FileDownloader::DownloadAsync(Download download) {
  while (true) {
    auto reply = co_await FetchSound(download);
    if (reply.Good()) co_return true;
    LogWarning("[Warning] NetworkError. Url:{}, Code:{}, Error:{}", download.url, reply.status, reply.error);
    Error error{.Code = static_cast<uint32_t>(reply.status), .Message = reply.error};
    // A "yes" starts FetchSound afresh, with three new attempts for damaged data.
    if (!download.question || !co_await download.question->AskAsync(error)) co_return false;
  }
}

Task<bool> FileDownloader::DownloadAsync(std::string url, std::string localPath,
                                         std::function<void(float)> onProgress, bool showRetryDlg) {
  return DownloadAsync({.url = std::move(url),
                        .localPath = std::move(localPath),
                        .onProgress = std::move(onProgress),
                        .question = QuestionIf(showRetryDlg)});
}

Task<std::optional<std::string>> FileDownloader::DownloadBytesAsync(std::string url,
                                                                    std::function<void(float)> onProgress,
                                                                    bool showRetryDlg) {
  std::optional<std::string> body;
  co_await DownloadAsync({.url = std::move(url),
                          .onProgress = std::move(onProgress),
                          .accept = [&](const std::string& bytes) { body = bytes; },
                          .question = QuestionIf(showRetryDlg)});
  co_return body;
}

// Lanes beyond the number of files end at once, and an empty list counts as complete, since 0 of 0
// have arrived.
Task<bool> MultiFileDownloader::DownloadAsync(std::vector<DownloadItem> items) const {
  auto queue = std::make_shared<QueuedFiles>(std::move(items), _progress);
  std::vector<Task<>> lanes;
  for (int i = 0; i < _maxCount; ++i) lanes.push_back(RunLane(queue));
  co_await WhenAll(lanes);
  bool isComplete = queue->arrived == queue->items.size();
  if (isComplete) LogInfo("download complete");
  co_return isComplete;
}

Task<bool> MultiFileDownloader::DownloadAsync(std::vector<std::string> urls, std::string localPath) const {
  std::vector<DownloadItem> items;
  for (auto& url : urls) {
    // Without a slash rfind gives npos, and npos + 1 is 0, so the whole address becomes the name.
    auto file = url.substr(url.rfind('/') + 1);
    items.push_back({file, [=](std::shared_ptr<RetryQuestion> question) {
                       return FileDownloader::DownloadAsync(
                           {.url = url, .localPath = Files::Join(localPath, file), .question = question});
                     }});
  }
  return DownloadAsync(std::move(items));
}

}  // namespace Tarsel

#include "framework/data/assets/file_downloader.h"

#include "engine/io/files.h"
#include "engine/io/http.h"

namespace Tarsel {
namespace {

// From the web, or from the files shipped with the application.
Task<HttpReply> Fetch(HttpRequest request) {
  if (!request.url.starts_with(Files::ShippedFolder())) return SendHttp(std::move(request));
  auto bytes = Files::Read(request.url);
  if (!bytes) return Task<HttpReply>::FromResult(HttpReply{.status = 404, .error = "no such file"});
  if (request.file.empty())
    return Task<HttpReply>::FromResult(HttpReply{.status = 200, .body = std::move(*bytes)});
  Files::Write(request.file, *bytes);
  return Task<HttpReply>::FromResult(HttpReply{.status = 200});
}

// Until it succeeds or nobody wants to go on. The last reply then tells.
Task<HttpReply> Request(HttpRequest request, bool showRetryDlg) {
  while (true) {
    if (request.file.empty()) LogTrace("download : {}", request.url);
    auto reply = co_await Fetch(request);
    if (reply.Good()) co_return reply;
    LogWarning("[Warning] NetworkError. Url:{}, Code:{}, Error:{}", request.url, reply.status, reply.error);
    if (!showRetryDlg || !FileDownloader::RetryConfirm) co_return reply;
    auto confirm = FileDownloader::RetryConfirm;
    Error error{.Code = static_cast<uint32_t>(reply.status), .Message = reply.error};
    if (!co_await confirm(error)) co_return reply;
  }
}

struct RunningDownload {
  std::string file;
  Task<bool> task;
};

Task<bool> DownloadInto(std::string folder, std::string file, std::string url) {
  try {
    co_return co_await FileDownloader::DownloadAsync(url, Files::Join(folder, file), nullptr, true);
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {  // no usable name or address
    LogError("Download failed: {}, {}", file, error.what());
  }
  co_return false;
}

Task<int> FirstToEnd(const std::vector<RunningDownload>& running) {
  std::vector<Task<bool>> tasks;
  for (auto& download : running) tasks.push_back(download.task);
  return WhenAny(tasks);
}

}  // namespace

Task<bool> FileDownloader::DownloadAsync(std::string url, std::string localPath,
                                         std::function<void(float)> onProgress, bool showRetryDlg,
                                         int64_t leastSize) {
  HttpRequest request{.url = std::move(url),
                      .file = std::move(localPath),
                      .leastSize = leastSize,
                      .onProgress = std::move(onProgress)};
  auto reply = co_await Request(std::move(request), showRetryDlg);
  co_return reply.Good();
}

Task<std::optional<std::string>> FileDownloader::DownloadBytesAsync(std::string url,
                                                                    std::function<void(float)> onProgress,
                                                                    bool showRetryDlg) {
  auto reply = co_await Request({.url = std::move(url), .onProgress = std::move(onProgress)}, showRetryDlg);
  if (!reply.Good()) co_return std::nullopt;
  co_return std::move(reply.body);
}

Task<std::vector<std::string>> MultiFileDownloader::DownloadAsync(std::vector<std::string> urls,
                                                                  std::string localPath) {
  std::vector<RunningDownload> running;
  std::vector<std::string> failed;
  size_t completed = 0;
  auto maxCount = static_cast<size_t>(_maxCount);
  auto progress = _progress;
  for (size_t next = 0; next < urls.size() || !running.empty();) {
    if (next < urls.size() && running.size() < maxCount) {
      auto& url = urls[next++];
      auto file = url.substr(url.rfind('/') + 1);
      running.push_back({file, DownloadInto(localPath, file, url)});
      continue;
    }
    co_await FirstToEnd(running);
    std::erase_if(running, [&](RunningDownload& download) {
      if (!download.task.Done()) return false;
      LogTrace("download complete : {}", download.file);
      ++completed;
      if (!download.task.Get()) failed.push_back(download.file);
      return true;
    });
    progress.Publish(static_cast<float>(completed) / static_cast<float>(urls.size()));
  }
  LogInfo("download complete");
  co_return failed;
}

}  // namespace Tarsel

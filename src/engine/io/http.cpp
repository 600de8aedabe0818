#include "engine/io/http.h"

#include <curl/curl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

#include <list>

#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/http_lockstep.h"

namespace engine {
namespace {

template <auto Free>
struct Freer {
  template <class T>
  void operator()(T* object) const {
    Free(object);
  }
};
using CurlHandle = std::unique_ptr<CURL, Freer<curl_easy_cleanup>>;
using HeaderList = std::unique_ptr<curl_slist, Freer<curl_slist_free_all>>;

// Checked, and with blanks and the like written as an address needs them.
std::string CheckedAddress(const std::string& address) {
  std::unique_ptr<CURLU, Freer<curl_url_cleanup>> url(curl_url());
  char *text = nullptr, *scheme = nullptr;
  bool valid = curl_url_set(url.get(), CURLUPART_URL, address.c_str(), CURLU_URLENCODE) == CURLUE_OK &&
               curl_url_get(url.get(), CURLUPART_URL, &text, 0) == CURLUE_OK &&
               curl_url_get(url.get(), CURLUPART_SCHEME, &scheme, 0) == CURLUE_OK &&
               std::string_view(scheme).starts_with("http");
  std::string checked = valid ? text : "";
  curl_free(text);
  curl_free(scheme);
  if (!valid) throw BadAddress("not a web address: " + address);
  return checked;
}

bool IsOnThisMachine(std::string_view address) {
  address.remove_prefix(address.find("://") + 3);
  auto host = address.substr(0, address.find_first_of(":/"));
  return host == "127.0.0.1" || host == "localhost";
}

constexpr long leastBytesPerSecond = 100;  // below it a download counts as stalled
constexpr long longestIdleSeconds = 15;    // then a call takes no kept connection: it may be closing just now
constexpr int firstBadStatus = 300;        // a redirect that is followed never shows

class Exchange {
 public:
  explicit Exchange(HttpRequest request) : _request(std::move(request)), _handle(curl_easy_init()) {
    Set(CURLOPT_PRIVATE, this);
    auto address = CheckedAddress(_request.url);
    Set(CURLOPT_URL, address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_TCP_KEEPALIVE, 1L);  // notices a server that has vanished without a word
    Set(CURLOPT_TCP_KEEPIDLE, 30L);
    Set(CURLOPT_TCP_KEEPINTVL, 5L);
    Set(CURLOPT_CONNECTTIMEOUT, 30L);
    if (IsOnThisMachine(address)) Set(CURLOPT_PROXY, "");  // whatever the environment names
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(_request.timeout * 1000));
    Set(CURLOPT_ERRORBUFFER, _error);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_WRITEFUNCTION, static_cast<curl_write_callback>(&Exchange::Receive));
    if (_request.post)
      PreparePost();
    else
      PrepareGet(address.starts_with("https:"));
    for (auto& [name, value] : _request.headers) AddHeader(name + (value.empty() ? ";" : ": " + value));
    Set(CURLOPT_HTTPHEADER, _headers.get());
  }

  std::optional<CURLcode> result;  // once all has arrived
  int dueFrame = 0;                // the game doesn't hear of it earlier

  CURL* Curl() const { return _handle.get(); }
  Task<HttpReply> Reply() const { return _end.GetTask(); }
  void Cancel() { _end.Cancel(); }
  void TakeNewConnection() { Set(CURLOPT_FRESH_CONNECT, 1L); }
  bool IsDownload() const { return !_request.post && _request.timeout <= 0; }

  void ReportProgress() {
    if (!_request.onProgress) return;
    curl_off_t length = 0;
    curl_easy_getinfo(Curl(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    if (length <= 0 || Status() >= firstBadStatus) return;
    auto share = static_cast<float>(static_cast<double>(_received) / static_cast<double>(length));
    try {
      _request.onProgress(std::min(1.0f, share));
    } catch (...) {
      ReportError(std::current_exception(), "progress");
    }
  }

  void Finish() {
    HttpReply reply;
    if (IsTooLarge()) {
      reply.error = fmt::format("a reply of more than {} bytes", _request.maxSize);
      LogError("{}: {}", _request.url, reply.error);
    } else if (result != CURLE_OK && result != CURLE_WRITE_ERROR) {
      reply.error = *_error ? _error : curl_easy_strerror(*result);
    } else {
      reply.status = Status();
      reply.body = std::move(_body);
      reply.error = std::move(_fileError);
      if (reply.status >= firstBadStatus) reply.error = fmt::format("HTTP status {}", reply.status);
    }
    if (reply.Good()) StoreFile(reply);
    long sentBytes = 0;
    curl_easy_getinfo(Curl(), CURLINFO_REQUEST_SIZE, &sentBytes);
    reply.hasLeft = sentBytes > 0;
    _file.reset();
    _end.Set(std::move(reply));
  }

 private:
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(Curl(), option, value);
  }
  void PreparePost() {
    Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(_request.post->size()));
    Set(CURLOPT_POSTFIELDS, _request.post->data());
    AddHeader("Expect:");  // no waiting for the server's leave to send the body
    // Where a kept connection closes without a reply, libcurl sends the request again without a word.
    if (!_request.mayRepeat) TakeNewConnection();
    Set(CURLOPT_MAXAGE_CONN, longestIdleSeconds);
  }
  void PrepareGet(bool isSecure) {
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 5L);
    Set(CURLOPT_REDIR_PROTOCOLS_STR, isSecure ? "https" : "http,https");
    Set(CURLOPT_LOW_SPEED_LIMIT, leastBytesPerSecond);
    Set(CURLOPT_LOW_SPEED_TIME, static_cast<long>(_request.stallSeconds));
  }
  bool IsTooLarge() const { return static_cast<int64_t>(_received) > _request.maxSize; }
  void AddHeader(const std::string& line) {
    if (line.find_first_of("\r\n") != line.npos) throw std::invalid_argument("a header with a line break");
    _headers.reset(curl_slist_append(_headers.release(), line.c_str()));
  }
  int Status() const {
    long status = 0;
    curl_easy_getinfo(Curl(), CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int>(status);
  }

  static size_t Receive(char* bytes, size_t, size_t count, void* self) {
    return static_cast<Exchange*>(self)->Receive({bytes, count}) ? count : CURL_WRITEFUNC_ERROR;
  }
  bool Receive(std::string_view bytes) {
    _received += bytes.size();
    if (IsTooLarge()) return false;
    if (_request.file.empty() || Status() >= firstBadStatus) {
      _body += bytes;
      return true;
    }
    return ToFile([&] { _file->Append(bytes); });
  }
  void StoreFile(HttpReply& reply) {
    if (_request.file.empty()) return;
    if (!ToFile([&] { _file->Commit(); })) reply.error = std::move(_fileError);
  }
  template <class F>
  bool ToFile(F action) {
    try {
      if (!_file) _file.emplace(_request.file);
      action();
      return true;
    } catch (const FileError& error) {
      _fileError = error.what();
      return false;
    }
  }

  HttpRequest _request;
  CurlHandle _handle;
  HeaderList _headers;
  std::string _body, _fileError;
  std::optional<FileWriter> _file;
  size_t _received = 0;
  char _error[CURL_ERROR_SIZE] = {};
  Completion<HttpReply> _end;
};

// A kept connection may die without a word, as when the device changes its network. Once it fails, libcurl sends the
// call again on a new one.
void LimitPatience([[maybe_unused]] curl_socket_t socket) {
#ifdef TCP_USER_TIMEOUT
  unsigned patience = 3000;  // milliseconds until what was sent has arrived
  setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &patience, sizeof patience);
#endif
}

class Exchanges {
 public:
  // Never destroyed: coroutines must not go on while the program's statics are going.
  static Exchanges& Instance() {
    static auto* exchanges = new Exchanges();
    return *exchanges;
  }

  int lockstepFrames = 0;
  double delay = 0;  // seconds
  bool isAtOnce = false;

  Task<HttpReply> Start(HttpRequest request) {
    double timeout = request.timeout;
    if (lockstepFrames > 0) request.timeout = 0;
    bool mayKeep = !_mayBeDead && !HasUnaskedReply();
    if (!mayKeep && _running.empty()) Reconnect();
    auto exchange = _running.emplace_back(std::make_shared<Exchange>(std::move(request)));
    if (!mayKeep) exchange->TakeNewConnection();
    curl_multi_add_handle(_multi.get(), exchange->Curl());
    Transfer();  // it leaves now, not a frame later
    // Should libcurl send it again: the other kept ones may be dead, too.
    exchange->TakeNewConnection();
    exchange->dueFrame = Time::FrameCount() + lockstepFrames + FramesIn(delay);
    if (lockstepFrames > 0 || isAtOnce)
      while (!exchange->result) Wait(1);
    if (isAtOnce) {
      Remove(*exchange)->Finish();
    } else if (lockstepFrames > 0 && timeout > 0 && delay > timeout) {
      exchange->result = CURLE_OPERATION_TIMEDOUT;
      exchange->dueFrame = Time::FrameCount() + FramesIn(timeout);
    }
    return exchange->Reply();
  }

  void Pump() {
    if (_running.empty()) return;
    Transfer();
    // Whoever hears of progress or of an end may start or cancel further ones.
    std::vector<std::weak_ptr<Exchange>> running(_running.begin(), _running.end());
    for (auto& exchange : running)
      if (auto alive = exchange.lock()) alive->ReportProgress();
    for (auto& exchange : running)
      if (auto alive = exchange.lock(); alive && alive->result && Time::FrameCount() >= alive->dueFrame)
        Remove(*alive)->Finish();
  }

  bool IsBusy() const { return !_running.empty(); }
  bool IsDownloading() const {
    return std::ranges::any_of(_running, [](auto& exchange) { return exchange->IsDownload(); });
  }

  void Wait(double seconds) {
    if (_running.empty()) return;
    curl_multi_poll(_multi.get(), nullptr, 0, static_cast<int>(std::ceil(seconds * 1000)), nullptr);
    Transfer();
  }

  void Cancel() {
    while (!_running.empty()) Remove(*_running.front())->Cancel();
  }

 private:
  static int FramesIn(double seconds) { return static_cast<int>(seconds * Time::FrameRate()); }

  Exchanges() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    Reconnect();
    Device::Pauses().Subscribe([this](bool) { _mayBeDead = true; }).AddTo(_pauses);
  }

  // Drops the kept connections. While the device slept, or as a call failed, they may have died, and one that took
  // them would wait in vain.
  void Reconnect() {
    _multi.reset(curl_multi_init());
    // One call at a time on each connection. Else libcurl takes a purchase's new one for a kept one as soon as another
    // call shares it, and may send the purchase again.
    curl_multi_setopt(_multi.get(), CURLMOPT_PIPELINING, CURLPIPE_NOTHING);
    _kept.clear();
    _mayBeDead = false;
  }

  // Before it closes an idle connection a server may say so, and some send a reply twice. The next call on that
  // connection would take this for its own reply.
  bool HasUnaskedReply() {
    Transfer();  // takes what was asked for
    char byte;
    return std::ranges::any_of(
        _kept, [&](auto socket) { return recv(socket, &byte, 1, MSG_PEEK | MSG_DONTWAIT) > 0; });
  }

  void Transfer() {
    int count = 0;
    curl_multi_perform(_multi.get(), &count);
    while (auto* message = curl_multi_info_read(_multi.get(), &count)) {
      if (message->msg != CURLMSG_DONE) continue;
      Exchange* ended = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
      ended->result = message->data.result;
      if (ended->result != CURLE_OK) _mayBeDead = true;
    }
  }

  std::shared_ptr<Exchange> Remove(Exchange& exchange) {
    auto place =
        std::find_if(_running.begin(), _running.end(), [&](auto& one) { return one.get() == &exchange; });
    auto removed = std::move(*place);
    _running.erase(place);
    curl_socket_t socket = CURL_SOCKET_BAD;
    long version = 0;
    curl_easy_getinfo(removed->Curl(), CURLINFO_ACTIVESOCKET, &socket);
    curl_easy_getinfo(removed->Curl(), CURLINFO_HTTP_VERSION, &version);
    // In HTTP/2 each reply names its call, and servers say other things between them.
    if (version < CURL_HTTP_VERSION_2_0) _kept.insert(socket);
    LimitPatience(socket);
    curl_multi_remove_handle(_multi.get(), removed->Curl());
    return removed;
  }

  std::unique_ptr<CURLM, Freer<curl_multi_cleanup>> _multi;
  Subscriptions _pauses;
  bool _mayBeDead = false;        // the kept connections
  std::set<curl_socket_t> _kept;  // some may be closed by now
  std::list<std::shared_ptr<Exchange>> _running;
};

[[maybe_unused]] const bool pumping = Loop::AddStation(Phase::Tasks, [] { Exchanges::Instance().Pump(); });

}  // namespace

bool IsWebAddress(const std::string& address) {
  try {
    return !CheckedAddress(address).empty();
  } catch (const BadAddress&) {
    return false;
  }
}

Task<HttpReply> SendHttp(HttpRequest request) { return Exchanges::Instance().Start(std::move(request)); }

void CancelHttp() { Exchanges::Instance().Cancel(); }
void WaitForHttp(double seconds) { Exchanges::Instance().Wait(seconds); }
void SetHttpLockstep(int frames) { Exchanges::Instance().lockstepFrames = frames; }
void SetHttpDelay(double seconds) { Exchanges::Instance().delay = seconds; }
HttpAtOnce::HttpAtOnce() { Exchanges::Instance().isAtOnce = true; }
HttpAtOnce::~HttpAtOnce() { Exchanges::Instance().isAtOnce = false; }
bool IsDownloading() { return Exchanges::Instance().IsDownloading(); }
bool IsHttpBusy() { return Exchanges::Instance().IsBusy(); }

}  // namespace engine

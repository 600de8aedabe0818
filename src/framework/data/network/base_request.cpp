/*
 * Sends the game server's calls as coroutines and turns each outcome into a response or an
 * exception. Connect hands a typed request to Send, which repeats a lost call if the player
 * agrees. SendOnce builds the HTTP request, waits, has the body read and passes an error first to
 * the request's own handler, then to the shared reactions. Login data, serializer, reactions and
 * the counts of running calls are shared by all calls, and Build reads the login data anew for
 * each sending. The configuration must be there before the first call, or Settings throws.
 */
#include "framework/data/network/base_request.h"
#include "framework/data/network/lost_replies.h"

#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "engine/io/http.h"
#include "framework/data/config/day_change.h"
#include "framework/data/network/body_log.h"
#include "framework/data/network/byte_compressor.h"
#include "framework/upward.h"

namespace Tarsel {
namespace {

constexpr double ServerTimeLagSeconds = 60;
constexpr double SlowCallSeconds = 0.5;
constexpr int Good = 200, BadRequest = 400, ServerFailure = 500;  // and above

struct RetryReaction {
  RetryConfirmErrorHandler handler;
  int left;
};

// Never destroyed: calls may still end while the program's statics are going.
struct SharedState {
  CommonRequest common;
  HeaderData header;
  std::shared_ptr<ISerializer> serializer = std::make_shared<ObjectJsonSerializer>();
  std::map<uint32_t, ErrorHandler> reactions;
  std::map<uint32_t, RetryReaction> retryReactions;
  int awaitedReplies = 0;
  double slowCallEnded = -1;      // by the frames' unscaled clock
  Property<int> connectingCount;  // of those that take long
};
SharedState& TheShared() {
  static auto* shared = new SharedState();
  return *shared;
}

// Nothing reads this constant; it exists for its initialiser, which registers CompletedException
// as an error that has been answered already.
[[maybe_unused]] const bool registered = [] {
  AddAnsweredError(
      [](const std::exception& error) { return dynamic_cast<const CompletedException*>(&error) != nullptr; });
  return true;
}();

// Counts a send among the awaited ones until it ends, and among the connecting ones from when it takes long;
// at once where it follows one that did, or the sign would blink.
class SlowCallWatch {
 public:
  SlowCallWatch() {
    auto& shared = TheShared();
    ++shared.awaitedReplies;
    // A slow call that ended 0.1 seconds ago makes this one count at once; one that ended 0.3
    // seconds ago leaves it the usual half second.
    constexpr double pause = 0.2;  // seconds, for what is done with a reply
    if (shared.slowCallEnded >= 0 && Time::Now(Clock::Unscaled) - shared.slowCallEnded < pause)
      _timer.RunNow();
  }
  // The timer's callback holds `this`, so a copied watch would carry a callback that changes the
  // first one.
  SlowCallWatch(const SlowCallWatch&) = delete;
  ~SlowCallWatch() {
    --TheShared().awaitedReplies;
    _timer.Cancel();
    // A quick call was not counted as connecting: there is nothing to take back, and slowCallEnded
    // keeps its value.
    if (!_isSlow) return;
    TheShared().slowCallEnded = Time::Now(Clock::Unscaled);
    Count(-1);
  }

 private:
  static void Count(int change) {
    auto& count = TheShared().connectingCount;
    count.Set(count.Value() + change);
  }

  bool _isSlow = false;
  // Also in a battle that stands still.
  DelayedCall _timer{SlowCallSeconds,
                     [this] {
                       _isSlow = true;
                       Count(1);
                     },
                     Clock::Unscaled};
};

// What a server says of a failure may be long, and may quote the request.
std::string FitForTheLog(std::string message) {
  constexpr size_t longest = 500;
  // The token is replaced before the text is cut. The other way round, a token that crosses the
  // 500th character would leave its first part in the log.
  if (auto& key = TheShared().common.SessionToken; !key.empty())
    message = ReplaceAll(std::move(message), key, "***");
  return message.substr(0, longest);
}

Network::Config& Settings() {
  // The returned reference outlives this local pointer because Config keeps the instance too. It
  // holds until SetInstance puts another in its place, so callers fetch it anew and don't store
  // it.
  auto config = Config::Instance();
  if (!config) throw std::logic_error("no configuration");
  return config->Network;
}

void NoteLoss(const BaseRequest& request, const std::string& identity) {
  if (!request.IsInBackground) LostReplies::Add(identity);
}

// Throws where no reply has come. A call that never left can't have done anything.
void CheckAnswered(const HttpReply& reply, const BaseRequest& request, const std::string& identity,
                   IfLost ifLost) {
  if (reply.Answered()) return;
  if (reply.hasLeft)
    NoteLoss(request, identity);
  else if (!request.IsInBackground)
    LostReplies::LoseLine();
  // A call that never left gets the lower of its own `ifLost` and Tell, since the server can't
  // have acted on it and there is nothing to put right.
  throw NoReplyException(reply.error, reply.hasLeft ? ifLost : std::min(ifLost, IfLost::Tell));
}

void LogFailure(const std::string& url, const RequestException& failure) {
  auto line =
      fmt::format("RequestException. url:{}\nCode:{}, Message:{}", url, failure.Code(), failure.what());
  // A client that is out of date can't help asking for what is no longer there.
  if (LostReplies::Any())
    LogWarning("After a lost reply: {}", line);
  else
    LogError("{}", line);
}

// True to send again, false where the error has been answered for good.
Task<bool> React(RequestException failure) {
  auto& shared = TheShared();
  Error error{.Code = failure.Code(), .Message = failure.what()};
  if (auto reaction = shared.reactions.find(error.Code); reaction != shared.reactions.end()) {
    // Copied, since the handler may call AddErrorHandler for its own code and so replace the
    // function that is running.
    auto handler = reaction->second;
    handler(error);
    co_return false;
  }
  auto reaction = shared.retryReactions.find(error.Code);
  if (reaction == shared.retryReactions.end()) {
    co_await ShowNetworkError(error);
    co_return false;
  }
  auto handler = reaction->second.handler;
  if (!co_await handler(error)) co_return false;
  // Read after the wait, as other calls may have drawn on the same budget meanwhile. With 2 left,
  // two retries are granted; at the third failure the handler is still asked, but the call ends.
  int& left = shared.retryReactions.at(error.Code).left;
  if (left == 0) co_return false;
  if (left > 0) --left;
  co_return true;
}

}  // namespace

void BaseRequest::AddErrorHandler(uint32_t code, Tarsel::ErrorHandler handler) {
  TheShared().reactions[code] = std::move(handler);
}
void BaseRequest::AddErrorHandler(uint32_t code, RetryConfirmErrorHandler handler, int retryCount) {
  TheShared().retryReactions[code] = {std::move(handler), retryCount};
}
bool BaseRequest::CheckForErrorHandler(uint32_t code) {
  return TheShared().reactions.contains(code) || TheShared().retryReactions.contains(code);
}

void BaseRequest::SetSerializer(std::shared_ptr<ISerializer> serializer) {
  TheShared().serializer = std::move(serializer);
}
// The reference lasts until SetSerializer replaces the object, so it must not be kept across a
// wait.
const ISerializer& BaseRequest::Serializer() { return *TheShared().serializer; }
CommonRequest& BaseRequest::GetCommonRequest() { return TheShared().common; }
HeaderData& BaseRequest::GetHeaderData() { return TheShared().header; }

Stream<bool> BaseRequest::Connecting() {
  return TheShared().connectingCount.AsStream().Map([](int count) { return count > 0; });
}
bool BaseRequest::IsConnecting() { return TheShared().connectingCount.Value() > 0; }
bool BaseRequest::IsAwaitingReply() { return TheShared().awaitedReplies > 0; }

Task<std::shared_ptr<BaseResponse>> BaseRequest::Send(Call call) {
  bool mayBeSet = false;  // whatever becomes of a repetition: it may never leave
  while (true) {
    try {
      co_return co_await SendOnce(call);
    } catch (const LostReply& loss) {
      // One loss of this kind is enough for the rest of the loop. If the first sending may have
      // reached the server and the repetition then never leaves, the second loss alone would not
      // ask, though the setting is still in doubt.
      mayBeSet |= loss.Next == IfLost::AskToRepeat;
      if (!mayBeSet) throw;
    }
    LogWarning("{} got no usable reply", call.apiName);
    // This stands behind the catch block because C++ allows no co_await inside one.
    if (!co_await AskToRepeat()) throw Cancelled();
    call.isCheckChangeDay = false;  // a new day's lobby would show what was set before, too
  }
}

Task<std::shared_ptr<BaseResponse>> BaseRequest::SendOnce(Call call) {
  bool isFree = call.request->IsInBackground || call.request->LeavesInputFree;
  auto blockInput = [=] { return isFree ? ScopedSubscription() : BlockInput(); };
  auto block = blockInput();
  auto sendTime = ServerTime::NowDateTime();
  // Checked before anything is sent, so a call given up here has changed nothing on the server.
  if (call.isCheckChangeDay && HasDayChangedSinceLobby()) {
    MoveToLobby();
    throw Cancelled();
  }
  while (true) {
    auto request = Build(call);
    // Marks the same call when it is sent again, so that a later success can clear the noted loss.
    // Headers are left out, as TimeStamp differs at each sending. It must be taken before
    // `request` is moved away.
    auto identity = request.url + request.post.value_or("");
    HttpReply reply;
    // Taken before the wait, because after a sleep RemainTimeToNow counts from this moment.
    auto askedAt = ServerTime::Now();
    {
      // The scope ends with the wait, so that reading the reply and showing a popup don't count as
      // a slow call.
      std::optional<SlowCallWatch> watch;
      if (!call.request->IsInBackground) watch.emplace();
      reply = co_await SendHttp(std::move(request));
    }
    CheckAnswered(reply, *call.request, identity, call.ifLost);
    auto failure = RequestException(static_cast<uint32_t>(reply.status), FitForTheLog(reply.body));
    // The body of a 400 is read as well, for the server's own error code, which then replaces the
    // HTTP status in `failure`. With any other status the status itself is the code that handlers
    // see.
    if (reply.status == Good || reply.status == BadRequest) {
      auto response = Read(call, identity, std::move(reply.body));
      if (reply.status == Good && response->ErrorCode == 0) {
        LostReplies::Remove(identity);
        ServerTime::NoteReply(askedAt);
        co_return response;
      }
      // An error that comes more than 60 seconds after the sending is not shown but answered by
      // sending again with a new TimeStamp. Sent at 12:00:00 and refused at 12:01:10, the call
      // goes out once more and counts from 12:01:10; if it is refused at 12:01:20, the handlers
      // get the error.
      if (auto now = ServerTime::NowDateTime(); now > sendTime.AddSeconds(ServerTimeLagSeconds)) {
        LogWarning("[Warning] TimeLag. Rerequest");
        sendTime = now;
        continue;
      }
      failure = RequestException(response->ErrorCode, FitForTheLog(response->ErrorMessage));
    }
    if (call.request->ErrorHandler && call.request->ErrorHandler(failure.Code())) {
      LostReplies::Remove(identity);  // what was lost has been done, or can't be any more
      co_return nullptr;
    }
    bool hasCrashed = reply.status >= ServerFailure;
    if (hasCrashed && call.request->IsInBackground)
      throw NoReplyException(fmt::format("{} fails with {}", call.apiName, reply.status), call.ifLost);
    LogFailure((call.useDebugUrl ? Settings().DebugURL : Settings().BaseURL) + call.apiName, failure);
    // The server may have done its work before it failed, so this is noted as a loss although a
    // reply came.
    if (hasCrashed) NoteLoss(*call.request, identity);
    if (!co_await React(failure)) {
      // After a crash the outcome is unknown, so `ifLost` decides. LogInAnew first logs in and
      // then still ends the call with CompletedException; AskToRepeat throws a loss instead, which
      // takes the call back to the loop in Send.
      if (hasCrashed && call.ifLost == IfLost::LogInAnew) co_await LogInAnew();
      if (hasCrashed && call.ifLost == IfLost::AskToRepeat)
        throw NoReplyException(failure.what(), call.ifLost);
      throw CompletedException(failure);
    }
    // The reaction's popup has released every block, this call's too.
    auto renewed = blockInput();
    block = std::move(renewed);
  }
}

// Unpacking, logging and parsing share one try, so a FormatError from any of them ends the same
// way: the server has answered and may have acted, which makes it a loss and not a plain failure.
// `call.read` creates the Response type that Connect casts back to.
std::shared_ptr<BaseResponse> BaseRequest::Read(const Call& call, const std::string& identity,
                                                std::string body) {
  try {
    auto bytes = ByteCompressor::Decompress(std::move(body));
    LogBody("res", call.apiName, Serializer().ToJson(bytes));
    return call.read(bytes);
  } catch (const FormatError& error) {
    LogError("The reply to {} can't be read: {}", call.apiName, error.what());
    NoteLoss(*call.request, identity);
    throw UnreadableReplyException(error, call.ifLost);
  }
}

HttpRequest BaseRequest::Build(const Call& call) {
  // After a lost reply the player would send these again himself.
  bool mayRepeat = call.ifLost == IfLost::Tell || call.ifLost == IfLost::AskToRepeat;
  auto& common = GetCommonRequest();
  auto& header = GetHeaderData();
  auto& settings = Settings();
  // `call.body` points at this same request object, so both fields must be set before Write turns
  // it into the body. They are set at each sending, and a retry therefore carries what a handler
  // has changed in the shared login data.
  call.request->Version = common.ApplicationVersion;
  call.request->AccountIdx = common.Uuid;
  auto body = Serializer().Write(*call.type, call.body);
  auto url = call.useDebugUrl ? settings.DebugURL : settings.BaseURL + call.apiName;
  LogTrace("{}", url);
  LogBody("req", call.apiName, Serializer().ToJson(body));
  return {.url = url,
          .headers = {{"Content-Type", "application/json"},
                      {"OS", EnumName(header.OS)},
                      {"ApplicationVersion", header.ApplicationVersion},
                      {"PlayerId", std::to_string(header.PlayerID)},
                      {"SessionKey", common.SessionToken},
                      {"TimeStamp", std::to_string(DateTime::LocalNow().Ticks)}},
          .post = ByteCompressor::Compress(body),
          .timeout = static_cast<double>(settings.Timeout),
          .mayRepeat = mayRepeat};
}

}  // namespace Tarsel

/*
 * Sends requests to a local HTTP server and checks what the caller, the player and the log get to
 * see. The fixture's server gives prepared answers in order and keeps the requests, while hooks
 * that count or log stand in for blocked input, the error popup and the way to the lobby.
 * Depending on the answer, the registered reactions and the kind of request, a call ends with a
 * response, an exception or another try. Hooks, clock, common request data and lost replies are
 * shared by all calls, so what a test changes has to be set back.
 */
#include "framework/data/network/base_request.h"

#include <gmock/gmock.h>

#include "framework/data/config/server_time.h"
#include "framework/data/network/byte_compressor.h"
#include "framework/data/network/lost_replies.h"
#include "framework/upward.h"
#include "support/http_server.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

struct EnterResponse : BaseResponse {
  FIELDS_AFTER(BaseResponse, (int, WorldId), (std::vector<int>, Rooms))
};
struct EnterRequest : BaseRequest {
  // The third entry is the initial value: a request sends "hidden" as its password without a test
  // setting it.
  FIELDS_AFTER(BaseRequest, (int, WorldId), (std::string, Password, "hidden"))
  Task<std::shared_ptr<EnterResponse>> ConnectAsync(bool isCheckChangeDay = false) {
    return Connect<EnterResponse>(*this, "World/Enter", false, isCheckChangeDay);
  }
};
// Asks to repeat when a reply is lost. ConnectAsync is written again so that *this has this type
// and Connect can see its WhenLost; the inherited method would pass an EnterRequest.
struct ChooseRequest : EnterRequest {
  static constexpr IfLost WhenLost = IfLost::AskToRepeat;
  Task<std::shared_ptr<EnterResponse>> ConnectAsync() {
    return Connect<EnterResponse>(*this, "World/Enter", false, true);
  }
};

// What the server sends for one request. With packed off the body goes out uncompressed, and
// milliseconds holds the reply back to keep a call open.
struct Answer {
  int status = 200;
  std::string body;
  bool packed = true;
  int milliseconds = 0;
};

class RequestTest : public testing::Test {
 protected:
  RequestTest() {
    _server.Post("/api/World/Enter", [this](const httplib::Request& request, httplib::Response& reply) {
      _requests.push_back(request);
      // The last answer repeats for all further requests: with two answers, the third request
      // takes index min(3, 2) - 1 = 1. The list must not be empty.
      auto answer = _answers.at(std::min(_requests.size(), _answers.size()) - 1);
      std::this_thread::sleep_for(std::chrono::milliseconds(answer.milliseconds));
      reply.status = answer.status;
      reply.set_content(answer.packed ? ByteCompressor::Compress(answer.body) : answer.body,
                        "application/json");
    });
    _server.Start();
    auto config = std::make_shared<Config>();
    config->Network.BaseURL = _server.Address() + "api/";
    Config::SetInstance(config);
    // Counts the blocks in force: the returned subscription takes its one back when it ends. The
    // destructor expects 0, so a call that leaves input blocked fails its test.
    BlockInput = [this] {
      ++_blocks;
      return ScopedSubscription(Subscription::FromAction([this] { --_blocks; }));
    };
    ShowNetworkError = [this](Error error) {
      _log.push_back(fmt::format("popup {} {}", error.Code, error.Message));
      return Task<>::FromResult();
    };
    MoveToLobby = [this] { _log.push_back("lobby"); };
  }
  ~RequestTest() override {
    EXPECT_EQ(_blocks, 0);
    EXPECT_FALSE(BaseRequest::IsConnecting());
    Loop::Frame(1);  // what follows a slow call at once shows as connecting, too
    // These hooks hold a pointer to the fixture and have to be replaced before it is gone.
    BlockInput = [] { return ScopedSubscription(); };
    ShowNetworkError = [](const Error&) { return Task<>::FromResult(); };
    MoveToLobby = [] {};
    Time::SetRealClock(nullptr);
    Config::SetInstance(nullptr);
    LostReplies::Clear();
  }

  static Answer Failure(int code) {
    return {.body = fmt::format(R"({{"ErrorCode":{},"ErrorMessage":"no"}})", code)};
  }
  // The key in lower case, the null for a list and the unknown field are deliberate: a response
  // has to be read in spite of them, with Rooms left empty.
  static Answer Success() { return {.body = R"({"errorcode":0,"WorldId":7,"Rooms":null,"Unknown":{}})"}; }

  TestServer _server;
  std::vector<httplib::Request> _requests;
  std::vector<Answer> _answers = {Success()};
  std::vector<std::string> _log;
  int _blocks = 0;
};

TEST_F(RequestTest, AGoodCall) {
  BaseRequest::GetCommonRequest().Uuid = 42;
  BaseRequest::GetCommonRequest().SessionToken = "abc";
  std::vector<std::string> lines;
  LogListener listener([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
  SetLogLevel(LogLevel::Trace);
  EnterRequest request;
  request.WorldId = 5;
  auto task = request.ConnectAsync();
  // Input is blocked as soon as the call is made, not first when the loop runs.
  EXPECT_EQ(_blocks, 1);
  auto response = Await(task);
  SetLogLevel(LogLevel::Info);
  EXPECT_EQ(response->WorldId, 7);
  EXPECT_THAT(response->Rooms, ElementsAre());

  auto& sent = _requests.at(0);
  EXPECT_EQ(ByteCompressor::Decompress(sent.body),
            R"({"Version":"1.7.0","AccountIdx":42,"WorldId":5,"Password":"hidden"})");
  for (auto [name, value] : {std::pair("Content-Type", "application/json"),
                             {"OS", "Android"},
                             {"PlayerId", "0"},
                             {"ApplicationVersion", "1.7.0"},
                             {"SessionKey", "abc"}})
    EXPECT_EQ(sent.get_header_value(name), value) << name;
  EXPECT_LT(DateTime::LocalNow().Ticks - std::stoll(sent.get_header_value("TimeStamp")), 60 * TicksPerSecond);
  // Shows that the body was logged at all. Without this, the check for the password would pass on
  // an empty log.
  EXPECT_THAT(lines, testing::Contains(testing::HasSubstr(R"("WorldId":5)")));
  EXPECT_THAT(lines, testing::Not(testing::Contains(testing::HasSubstr("hidden"))));
  BaseRequest::GetCommonRequest() = {};
}

TEST_F(RequestTest, AnErrorWithoutAReactionShowsThePopup) {
  _answers = {Failure(8001), {.status = 503, .body = "busy", .packed = false}};
  try {
    Await(EnterRequest().ConnectAsync());
    FAIL();
  } catch (const CompletedException& error) {
    EXPECT_EQ(error.Inner().Code(), 8001u);
  }
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), CompletedException);
  // The first error comes from the reply's JSON. For the second, the HTTP status and the plain
  // body serve as code and message.
  EXPECT_THAT(_log, ElementsAre("popup 8001 no", "popup 503 busy"));
}

TEST_F(RequestTest, APlainReactionTakesPrecedenceOverARetry) {
  _answers = {Failure(8002)};
  int retries = 0;
  BaseRequest::AddErrorHandler(8002, [&](const Error& error) { _log.push_back("plain " + error.Message); });
  BaseRequest::AddErrorHandler(
      8002, [&](const Error&) { return ++retries, Task<bool>::FromResult(true); }, -1);
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), CompletedException);
  EXPECT_THAT(_log, ElementsAre("plain no"));
  EXPECT_EQ(retries, 0);

  EnterRequest request;
  request.ErrorHandler = [](uint32_t code) { return code == 8002; };
  // The request's own handler says that it has dealt with the error. The call then ends with null
  // instead of an exception, and the registered reaction isn't run a second time.
  EXPECT_EQ(Await(request.ConnectAsync()), nullptr);
  EXPECT_EQ(_log.size(), 1u);
}

TEST_F(RequestTest, RetriesShareABudgetAndBlockAgain) {
  bool yes = true;
  int blocks = 0;
  // Wraps the fixture's hook instead of replacing it, so _blocks is still kept. This count only
  // goes up and tells how often input was blocked.
  BlockInput = [&, block = BlockInput] { return ++blocks, block(); };
  BaseRequest::AddErrorHandler(8003, [&](const Error&) { return Task<bool>::FromResult(yes); }, 2);
  _answers = {Failure(8003), Failure(8003), Success(), Failure(8003)};
  auto task = EnterRequest().ConnectAsync();
  EXPECT_EQ(Await(task)->WorldId, 7);
  // The first call took three requests and with them both retries, so this one fails on its first
  // error although the handler would say yes.
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), CompletedException);
  EXPECT_EQ(_requests.size(), 4u);
  // A new registration brings a new budget, but nobody has to use it.
  BaseRequest::AddErrorHandler(8003, [&](const Error&) { return Task<bool>::FromResult(false); }, 2);
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), CompletedException);
  EXPECT_EQ(_requests.size(), 5u);
  // One block for each of the five requests: a retry blocks input anew.
  EXPECT_EQ(blocks, 5);
  EXPECT_THAT(_log, ElementsAre());
}

TEST_F(RequestTest, AnErrorLongAfterTheSendIsAskedAgainSilently) {
  double now = 0;
  Time::SetRealClock([&] { return now; });
  ServerTime::SetNow(DateTime::Of(2024, 3, 5).Ticks);
  _answers = {{.status = 400, .body = "{}", .milliseconds = 50}, Success()};
  auto task = EnterRequest().ConnectAsync();
  // Set after the call was made, and the server holds its reply for 50 ms, so the error is handled
  // with the clock 61 seconds on. The retry brings neither a popup nor a question.
  now = 61;
  EXPECT_EQ(Await(task)->WorldId, 7);
  EXPECT_THAT(_log, ElementsAre());
}

TEST_F(RequestTest, AfterASleepARepliesTimesCountFromWhenItWasAskedFor) {
  double now = 0;
  Time::SetRealClock([&] { return now; });
  auto start = DateTime::Of(2024, 3, 5);
  ServerTime::SetNow(start.Ticks);
  DateTime end;
  auto task = EnterRequest().ConnectAsync();
  task.Then([&] { end = ServerTime::RemainTimeToNow(TicksPerSecond); });
  now = 3600;
  Await(task);
  // The reply is handled at second 3600 but was asked for at 0, so one second left ends at start +
  // 1, not at start + 3601. Once the reply is dealt with, times count from the present again.
  EXPECT_EQ(end, start.AddSeconds(1));
  Loop::Frame();
  EXPECT_EQ(ServerTime::RemainTimeToNow(0), start.AddSeconds(3600));
}

TEST_F(RequestTest, TheFirstLoginsTimesCountFromTheClockThatItSets) {
  ServerTime::SetNow(0);
  DateTime end, start = DateTime::Of(2024, 3, 5);
  auto task = EnterRequest().ConnectAsync();
  task.Then([&] {
    // The clock stood at 0 when the call was sent. Setting it while the reply is handled must also
    // move the point that remaining times count from.
    ServerTime::SetNow(start.Ticks);
    end = ServerTime::RemainTimeToNow(TicksPerSecond);
  });
  Await(task);
  EXPECT_GE(end, start.AddSeconds(1));
}

TEST_F(RequestTest, FailuresOfTheWayReachTheCaller) {
  // The first body isn't compressed, the second unpacks but isn't JSON. Both reach the caller as
  // the same exception, without a popup.
  _answers = {{.body = "<html>", .packed = false}, {.body = "no json"}};
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), FormatError);
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), FormatError);
  _server.Stop();
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), NoReplyException);
  EXPECT_THAT(_log, ElementsAre());
}

TEST_F(RequestTest, ACallIsLostUntilItGetsAReplyOfUse) {
  for (auto& useless : {Answer{.body = "<html>", .packed = false}, {.body = ""}, {.status = 500}}) {
    // The answers are chosen by the number of requests, so clearing these starts the new list at
    // its front.
    _requests.clear();
    _answers = {useless, Failure(8011), Success()};
    // After the useless reply, the refusal of the next call doesn't settle what was lost; the
    // success after it does.
    for (bool isLost : {true, true, false}) {
      try {
        Await(EnterRequest().ConnectAsync());
      } catch (const std::exception&) {
      }
      EXPECT_EQ(LostReplies::Any(), isLost) << useless.status << useless.body;
    }
  }
  _server.Stop();
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), NoReplyException);
  EXPECT_FALSE(LostReplies::Any()) << "the call never left";
}

TEST_F(RequestTest, ASettingIsSentUntilItsReplyHasComeOrThePlayerGoesToTheTitle) {
  std::deque<bool> wishes;
  AskToRepeat = [&] {
    EXPECT_EQ(_blocks, 0) << "the player can answer";
    bool again = wishes.front();
    wishes.pop_front();
    return Task<bool>::FromResult(again);
  };
  // The first call takes three answers: two useless ones, each followed by a yes, then the
  // success. The second takes the empty body and a no, the third the refusal, which leads to no
  // question.
  _answers = {{.body = "<html>", .packed = false}, {.status = 500}, Success(), {.body = ""}, Failure(8011)};
  wishes = {true, true};
  EXPECT_EQ(Await(ChooseRequest().ConnectAsync())->WorldId, 7);
  EXPECT_FALSE(LostReplies::Any());
  wishes = {false};
  EXPECT_THROW(Await(ChooseRequest().ConnectAsync()), Cancelled);
  EXPECT_THROW(Await(ChooseRequest().ConnectAsync()), CompletedException) << "a refusal is an answer";
  _server.Stop();
  EXPECT_THROW(Await(ChooseRequest().ConnectAsync()), NoReplyException)
      << "nothing was set, as the call never left";
  AskToRepeat = [] { return Task<bool>::FromResult(false); };
}

TEST_F(RequestTest, ASettingThatMayHaveArrivedIsAskedForAgainThoughTheLineIsDeadByThen) {
  int asked = 0;
  AskToRepeat = [&] {
    _server.Stop();
    // Says yes twice and then no. With the server stopped, the repeats get no reply at all, yet
    // the call keeps asking instead of ending with NoReplyException, because the first try may
    // have arrived.
    return Task<bool>::FromResult(++asked < 3);
  };
  _answers = {{.body = "<html>", .packed = false}};
  EXPECT_THROW(Await(ChooseRequest().ConnectAsync()), Cancelled);
  EXPECT_EQ(asked, 3);
  AskToRepeat = [] { return Task<bool>::FromResult(false); };
}

TEST_F(RequestTest, ANewDayLeadsToTheLobby) {
  // Gives the same text for any setting asked for; here it makes a new day start at 05:00.
  GlobalConfigText = [](const std::string&, const std::string&) { return "05:00:00"; };
  auto call = [&](DateTime now) {
    ServerTime::SetNow(now.Ticks);
    return Await(EnterRequest().ConnectAsync(true)) != nullptr;
  };
  EXPECT_TRUE(call(DateTime::Of(2024, 3, 9)));  // the lobby hasn't been entered yet
  ServerTime::EnterLobbyTime = DateTime::Of(2024, 3, 5, 4, 59);
  EXPECT_TRUE(call(DateTime::Of(2024, 3, 5, 4, 59, 58)));
  // The lobby was entered at 4:59, so 4:59:58 is still the same day and 5:00 is the next. The
  // reply is then dropped in favor of the lobby.
  EXPECT_THROW(call(DateTime::Of(2024, 3, 5, 5)), Cancelled);
  EXPECT_THAT(_log, ElementsAre("lobby"));
  EnterRequest earned;
  earned.IsAcrossDays = true;
  EXPECT_TRUE(Await(earned.ConnectAsync(true)));
  EXPECT_THAT(_log, ElementsAre("lobby"));
  // What may be set already is settled first.
  AskToRepeat = [] {
    // Passes 5:00 while the question is open. The repeat is still sent and its response returned,
    // and the log gains no second "lobby".
    ServerTime::SetNow(DateTime::Of(2024, 3, 5, 5).Ticks);
    return Task<bool>::FromResult(true);
  };
  ServerTime::SetNow(DateTime::Of(2024, 3, 5, 4, 59, 58).Ticks);
  _requests.clear();
  _answers = {{.body = ""}, Success()};
  EXPECT_TRUE(Await(ChooseRequest().ConnectAsync()));
  EXPECT_THAT(_log, ElementsAre("lobby"));
  AskToRepeat = [] { return Task<bool>::FromResult(false); };
  ServerTime::EnterLobbyTime = DateTime::Of(2024, 3, 5, 5, 1);
  // Nearly 24 hours after the lobby was entered at 5:01, but before the next 05:00, so it is still
  // the same day.
  EXPECT_TRUE(call(DateTime::Of(2024, 3, 6, 4, 59)));
  ServerTime::EnterLobbyTime = {};
  GlobalConfigText = [](const std::string&, const std::string& fallback) { return fallback; };
}

TEST_F(RequestTest, OnlyASlowCallShowsAsConnecting) {
  std::vector<bool> heard;
  ScopedSubscription subscription =
      BaseRequest::Connecting().Subscribe([&](bool value) { heard.push_back(value); });
  _answers = {Success(), {.body = "{}", .milliseconds = 100}, {.body = "{}", .milliseconds = 100}, Success()};
  Await(EnterRequest().ConnectAsync());
  // The single false is the value told on subscribing; the quick call added nothing.
  EXPECT_THAT(heard, ElementsAre(false));
  Time::SetScale(0);  // a battle stands still
  auto task = EnterRequest().ConnectAsync();
  // Time stands still for the game here, so the delay before the sign shows can't be measured in
  // scaled time.
  Loop::Run(0.6);
  Time::SetScale(1);
  EXPECT_TRUE(BaseRequest::IsConnecting());
  Await(task);
  EXPECT_THAT(heard, ElementsAre(false, true, false));
  auto next = EnterRequest().ConnectAsync();
  FramesUntil([&] { return _requests.size() == 3; });
  EXPECT_TRUE(BaseRequest::IsConnecting()) << "the sign doesn't blink between two slow calls";
  Await(next);
  // Without this pause the last call would follow a slow one directly and show as connecting at
  // once, as the third did.
  Loop::Run(1);
  Await(EnterRequest().ConnectAsync());
  EXPECT_THAT(heard, ElementsAre(false, true, false, true, false));
}

TEST_F(RequestTest, AFastCallLeavesTheSignOfASlowOne) {
  _answers = {{.body = "{}", .milliseconds = 400}, Success()};
  auto slow = EnterRequest().ConnectAsync();
  FramesUntil([&] { return !_requests.empty(); });
  Loop::Run(0.6);
  Await(EnterRequest().ConnectAsync());
  // The slow call may have ended meanwhile, so the sign is compared with its state instead of with
  // true.
  EXPECT_EQ(BaseRequest::IsConnecting(), !slow.Done());
  Await(slow);
}

TEST_F(RequestTest, ACallInTheBackgroundKeepsNobodyWaiting) {
  for (bool isInBackground : {false, true}) {
    EnterRequest request;
    request.IsInBackground = isInBackground;
    auto call = request.ConnectAsync();
    EXPECT_EQ(BaseRequest::IsAwaitingReply(), !isInBackground);
    Await(call);
    EXPECT_FALSE(BaseRequest::IsAwaitingReply());
  }
}

TEST_F(RequestTest, AReplyMayNotUnpackToGigabytes) {
  // The spaces pack into little and are valid after JSON, so it is the unpacked size, two bytes
  // over the limit, that makes the reply fail.
  _answers = {{.body = "{}" + std::string(ByteCompressor::MaxUnpackedSize, ' ')}};
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), FormatError);
}

TEST_F(RequestTest, TheLogNeverTellsTheSessionKey) {
  BaseRequest::GetCommonRequest().SessionToken = "f00d";
  std::string log;
  LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  SetLogLevel(LogLevel::Trace);
  // The key comes back once inside compressed JSON and once in the plain text of an error, and it
  // is sent with both requests as well. None of these may reach the log, even at the Trace level.
  _answers = {{.body = R"({"SessionKey":"f00d"})"},
              {.status = 502, .body = "SessionKey: f00d", .packed = false}};
  Await(EnterRequest().ConnectAsync());
  EXPECT_THROW(Await(EnterRequest().ConnectAsync()), CompletedException);
  SetLogLevel(LogLevel::Info);
  EXPECT_THAT(log, testing::Not(testing::HasSubstr("f00d")));
  BaseRequest::GetCommonRequest() = {};
}

}  // namespace
}  // namespace Tarsel

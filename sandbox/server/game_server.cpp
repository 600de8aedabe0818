/*
 * Answers game calls that arrive over HTTP, but on the thread of the frame loop. A connection
 * thread hands its request to Ask, which queues it with a promise and blocks; AnswerCalls takes
 * the queue, has Answer work out the replies and fulfils the promises, and the connection threads
 * send them. The mutex guards just the queue and the closed flag, so accounts, clock, dice and
 * troubles belong to the frame thread. Apart from signing in, API calls change a copy of the
 * account, which replaces the stored one and is saved if nothing throws and something has changed.
 */
#include "game_server.h"

#include <httplib.h>

#include "api/battle/battle_endpoints.h"
#include "api/env/connect.h"
#include "api/shop/shop_endpoints.h"
#include "api/user/user_endpoints.h"
#include "dice.h"
#include "engine/core/loop.h"
#include "engine/draw/soft_renderer.h"
#include "engine/draw/stand_in.h"
#include "engine/io/files.h"
#include "framework/data/network/byte_compressor.h"
#include "shaping.h"

namespace Sandbox {
namespace {

constexpr std::string_view ApiFolder = "api/", TrialFolder = "trial/", MasterFolder = "master/dev/",
                           BundleFolder = "assetbundle/dev/android/", PictureFolder = "pictures/";
constexpr int StatusBadRequest = 400, StatusForbidden = 403, StatusNotFound = 404, StatusTooLarge = 413,
              StatusCrashed = 500, StatusUnavailable = 503;
// 16 MiB, or 16,777,216 bytes. A body of exactly this length still passes.
constexpr size_t LongestBody = 16 << 20;
constexpr int KeepAliveSeconds = 600, CallsPerConnection = 100'000;

// The shape of the account file: an object with the list in it. The constructor reads it and Save
// writes it, so renaming the field changes the format of files that exist already.
struct AccountFile {
  FIELDS((std::vector<Account>, Accounts))
};

// What events look like: a stand-in for each name, since there is no art.
std::string PaintPicture(const std::string& path) {
  constexpr int width = 720, height = 270;
  Texture picture(width, height);
  SoftRenderer renderer;
  {
    // The painter lives in an inner block, so it is destroyed before EncodePng reads the picture.
    constexpr glm::vec2 size(width, height);
    Painter painter(&picture, size, Painter::ScreenView(size), &renderer);
    DrawStandIn(painter, *Sprite::StandIn(AssetPathOf(path)), {{0, 0}, size}, Color::white);
  }
  return picture.EncodePng();
}

// Gives the code both as a number and by name. AnswerGame sends most of these with HTTP 200, so a
// client has to look into the body to notice a refusal.
std::string ErrorReply(ErrorCode code) {
  BaseResponse response;
  response.ErrorCode = static_cast<uint32_t>(code);
  response.ErrorMessage = EnumName(code);
  return ToJson(response);
}

// A page in the browser can reach the server as well. It names itself, or another host that leads here.
bool IsFromWebPage(const httplib::Request& request) {
  auto host = request.get_header_value("Host");
  // The colon is part of the match: "localhost:8080" passes, "localhost.test:8080" doesn't. A
  // request without a Host header is turned away as well.
  return request.has_header("Origin") || !(host.starts_with("127.0.0.1:") || host.starts_with("localhost:"));
}

// An idle connection keeps its thread, so there are as many as connections at once. A thread that is free serves
// the next one: under the sanitizers a new one is dear.
class ThreadForEachConnection : public httplib::TaskQueue {
  // Newer versions of the library ask whether the connection was taken.
  using Taken = decltype(std::declval<httplib::TaskQueue&>().enqueue({}));

 public:
  Taken enqueue(std::function<void()> serve) override {
    std::lock_guard lock(_mutex);
    _waiting.push_back(std::move(serve));
    // Compares with the whole queue, because a notified thread counts as free until it has the
    // lock again. With one free thread, the first connection wakes it; a second that comes before
    // it is up makes 2 > 1 and gets a new thread, instead of waiting behind a connection that may
    // last for minutes.
    if (std::ssize(_waiting) > _free)
      _threads.emplace_back([this] { Work(); });
    else
      _arrival.notify_one();
    // A cast to the result type works for bool and for void alike, so this compiles whichever of
    // them the library's enqueue returns.
    return Taken(true);
  }
  void shutdown() override {
    {
      std::lock_guard lock(_mutex);
      _isOver = true;
    }
    _arrival.notify_all();
    // Destroying the threads joins them, so this blocks until their connections have ended. It has
    // to happen without the lock, which the threads need in order to wake up and leave.
    _threads.clear();
  }

 private:
  // Holds the lock all the time except while it waits or serves, so the count of free threads and
  // the queue always fit together for enqueue.
  void Work() {
    std::unique_lock lock(_mutex);
    while (true) {
      ++_free;
      _arrival.wait(lock, [this] { return _isOver || !_waiting.empty(); });
      --_free;
      // Being awake with an empty queue means that it is over. Connections still queued at
      // shutdown are served first.
      if (_waiting.empty()) return;
      auto serve = std::move(_waiting.front());
      _waiting.pop_front();
      lock.unlock();
      serve();
      // Destroys the task, and whatever it holds, before the lock is taken again.
      serve = nullptr;
      lock.lock();
    }
  }

  std::mutex _mutex;
  std::condition_variable _arrival;
  std::deque<std::function<void()>> _waiting;
  int _free = 0;  // threads that wait
  bool _isOver = false;
  // Stands last so that it is destroyed first: the threads are joined while the mutex, the
  // condition and the queue they use still exist.
  std::vector<std::jthread> _threads;
};

// The HTTP library would wait for idle connections to end, and doesn't tell which they are.
void HangUp(int port) {
  for (int descriptor = 0; descriptor < FD_SETSIZE; ++descriptor) {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    // Accepted connections have the listening port as their local one, so this finds them among
    // all descriptors; files and closed descriptors fail the call. A client in the same program
    // has the port on its far side and is left alone. Closing just the reading side ends the wait
    // for a next request, while a reply under way can still be written.
    if (getsockname(descriptor, reinterpret_cast<sockaddr*>(&address), &size) == 0 &&
        address.sin_family == AF_INET && ntohs(address.sin_port) == port)
      shutdown(descriptor, SHUT_RD);
  }
}

}  // namespace

// Defined here so that the header does without the HTTP library. The thread must be joined before
// this is destroyed, or the program terminates.
struct GameServer::Listener {
  httplib::Server http;
  std::thread thread;
};

GameServer::GameServer(Settings settings)
    : _settings(std::move(settings)), _listener(std::make_unique<Listener>()) {
  for (auto add :
       {&AddAccountAnswers, &AddBattleAnswers, &AddWorldAnswers, &AddHeroAnswers, &AddEquipmentAnswers,
        &AddItemAnswers, &AddMissionAnswers, &AddShopAnswers, &AddSummonAnswers, &AddMiniGameAnswers})
    add(_answers);
  if (auto text = Files::Read(_settings.accountFile)) {
    try {
      _accounts = FromJson<AccountFile>(*text).Accounts;
    } catch (const FormatError& error) {
      // Ends the construction, so an account file that can't be parsed is not overwritten by a
      // later Save.
      throw FileError(fmt::format("can't read {}: {}", _settings.accountFile, error.what()));
    }
    // The chosen player is meant for the very first account. With a file that was read, accounts
    // opened from now on start as new ones.
    _settings.player = "new";
  }

  auto& http = _listener->http;
  http.set_keep_alive_max_count(CallsPerConnection).set_keep_alive_timeout(KeepAliveSeconds);
  http.set_tcp_nodelay(true);
  // The library takes ownership of the queue and deletes it when listening ends.
  http.new_task_queue = [] { return new ThreadForEachConnection(); };
  auto send = [](httplib::Response& response, Reply reply) {
    // Sleeps in the connection's thread, so a delayed reply holds up neither the frame loop nor
    // other connections.
    std::this_thread::sleep_for(std::chrono::milliseconds(reply.delay));
    response.status = reply.status;
    if (!reply.breakOff) return response.set_content(std::move(reply.body), reply.type.c_str());
    auto size = reply.body.size();
    auto sendHalf = [body = std::move(reply.body)](size_t, size_t, httplib::DataSink& sink) {
      // The header has announced the full size, but half is written and false makes the library
      // drop the connection. For "lost" the client is promised 4 bytes and gets 2.
      sink.write(body.data(), body.size() / 2);
      return false;
    };
    response.set_content_provider(size, reply.type.c_str(), sendHalf);
  };
  auto answer = [this, send](const httplib::Request& request, std::string body, httplib::Response& response) {
    // Turned away before it is queued, so a web page reaches neither commands nor accounts.
    if (IsFromWebPage(request)) return send(response, {.status = StatusForbidden});
    send(response, Ask({.method = request.method,
                        .path = request.path.substr(1),
                        .body = std::move(body),
                        .session = request.get_header_value("SessionKey"),
                        .version = request.get_header_value("ApplicationVersion"),
                        .timeStamp = request.get_header_value("TimeStamp")}));
  };
  http.Get(".*", [answer](auto& request, auto& response) { answer(request, "", response); });
  http.Post(".*", [answer, send](auto& request, auto& response, auto& read) {
    std::string body;
    auto take = [&body](const char* bytes, size_t count) {
      body.append(bytes, count);
      // Checked piece by piece while the body comes in, so no more than one piece beyond the limit
      // is ever held in memory.
      return body.size() <= LongestBody;
    };
    if (read(take)) return answer(request, std::move(body), response);
    // Whoever goes on sending has to be cut off.
    send(response, {.status = StatusTooLarge, .body = "too long", .breakOff = true});
  });
  bool isBound = true;
  if (_settings.port)
    isBound = http.bind_to_port("127.0.0.1", _port = _settings.port);
  else
    _port = http.bind_to_any_port("127.0.0.1");
  // The thread isn't started yet, so throwing here leaves nothing to join.
  if (!isBound || _port <= 0) throw std::runtime_error(fmt::format("port {} is taken", _settings.port));
  // The port is bound already, so Address() holds as soon as the constructor returns. Waiting
  // until the server runs makes sure that the destructor's stop() finds a running one.
  _listener->thread = std::thread([this] { _listener->http.listen_after_bind(); });
  while (!http.is_running()) std::this_thread::yield();
  _frames = EveryFrame().Subscribe([this] { AnswerCalls(); });
}

GameServer::~GameServer() {
  {
    std::lock_guard lock(_mutex);
    _closed = true;
    // Their threads are blocked in Ask and no frame will answer them any more; without a reply the
    // join below would never return. Later calls see the closed flag and get the same status at
    // once.
    for (auto& call : _calls) call.reply.set_value({.status = StatusUnavailable});
  }
  _listener->http.stop();
  // Otherwise an idle connection could hold up the join for as long as the keep-alive time, 600
  // seconds.
  HangUp(_port);
  _listener->thread.join();
  if (_isUnsaved) Save();
}

GameServer::Reply GameServer::Ask(Call call) {
  // Taken before the call moves into the queue, since the promise goes with it. The wait at the
  // end means that Ask must not run on the thread that calls AnswerCalls: it would wait for
  // itself.
  auto reply = call.reply.get_future();
  {
    std::lock_guard lock(_mutex);
    if (_closed) return {.status = StatusUnavailable};
    _calls.push_back(std::move(call));
  }
  _arrival.notify_one();
  return reply.get();
}

void GameServer::AnswerCalls(double patience) {
  std::deque<Call> calls;
  {
    std::unique_lock lock(_mutex);
    if (patience > 0)
      _arrival.wait_for(lock, std::chrono::duration<double>(patience), [this] { return !_calls.empty(); });
    // The lock is held just for the swap, so new calls can queue up while these are answered. They
    // get their turn in the next round.
    calls.swap(_calls);
  }
  for (auto& call : calls) call.reply.set_value(Answer(call));
  // Tries again what an earlier Save couldn't write, once a round, even when no call came in.
  if (_isUnsaved) Save();
}

GameServer::Reply GameServer::Answer(const Call& call) {
  FollowClientTime(call.timeStamp);
  // Commands and trials return before FailureOf, so they don't use up a planned failure.
  SeedDice(call.path);
  if (call.path == "command") return AnswerCommand(call);
  if (call.path.starts_with(TrialFolder)) return AnswerTrial(call);
  auto failure = FailureOf(call);
  bool isLost = failure.mishap == Mishap::CallLost || failure.mishap == Mishap::ReplyLost;
  if (isLost) LogInfo("{}: the {} is lost", call.path, failure.mishap == Mishap::CallLost ? "call" : "reply");
  // A lost call never reaches the game, so the account stays as it was. With a lost reply the game
  // acts, and just the answer is cut off.
  auto reply = failure.mishap == Mishap::CallLost ? Reply() : AnswerGame(call, failure);
  if (isLost && reply.body.empty()) reply.body = "lost";  // an empty body can't break off
  reply.breakOff = isLost;
  if (failure.mishap == Mishap::ReplyGarbled) reply.body = "garbled";
  // Replaces the whole reply, but what the call did to the account stays. The delay is set after
  // this, so it applies to a crash too.
  if (failure.mishap == Mishap::Crashed) reply = {.status = StatusCrashed, .body = "crashed"};
  reply.delay = trouble.Delay;
  return reply;
}

GameServer::Reply GameServer::AnswerCommand(const Call& call) {
  try {
    // Commands are plain JSON both ways, without the compression of API calls. A malformed list
    // and a command that throws both end as status 400 with the message as the body.
    return {.body = Obey(FromJson<std::vector<std::string>>(call.body))};
  } catch (const std::exception& error) {
    return {.status = StatusBadRequest, .body = error.what()};
  }
}

GameServer::Reply GameServer::AnswerTrial(const Call& call) {
  try {
    auto body = ByteCompressor::Decompress(call.body);
    // The way through JSON makes a copy that shares nothing with the stored account. It is dropped
    // at the end, and neither the current account nor the file is touched.
    auto account = FromJson<Account>(ToJson(_accounts.at(AccountOf(body, call.session))));
    Player player(account, Now(), _accounts);
    player.PassTime();
    return {.body = ByteCompressor::Compress(
                _answers.Answer(call.path.substr(TrialFolder.size()), player, body))};
  } catch (const std::exception& error) {
    return {.status = StatusBadRequest, .body = error.what()};
  }
}

// A game that starts again may begin earlier than it ended; the server's time never goes back.
void GameServer::FollowClientTime(const std::string& timeStamp) {
  if (!_settings.keepsClientTime || timeStamp.empty()) return;
  DateTime time{std::atoll(timeStamp.c_str())};
  // Makes up for the step back. If the last stamp was 1000 and the new one is 400, the lead grows
  // by 600, so Now() is the same before and after.
  if (_clientTime && time < *_clientTime) PassTime(*_clientTime - time);
  _clientTime = time;
}

void GameServer::SeedDice(const std::string& occasion) {
  if (!_settings.seed) return;
  // Counts for each occasion separately, so other calls in between don't shift the dice: with seed
  // 7 the second call of "api/x" always seeds from "7 api/x 2".
  auto text = fmt::format("{} {} {}", *_settings.seed, occasion, ++_occasions[occasion]);
  Dice::Seed(static_cast<int>(std::hash<std::string>()(text) % INT_MAX));
}

// Goes from lasting troubles to single ones: while the server is silent or late, planned failures
// and BreakOff are kept for afterwards.
GameServer::Failure GameServer::FailureOf(const Call& call) {
  if (trouble.Silent) return {.mishap = Mishap::CallLost};
  if (trouble.Late) return {.mishap = Mishap::ReplyLate};
  auto planned = std::ranges::find_if(
      _failures, [&](auto& plan) { return ("/" + call.path).ends_with("/" + plan.call); });
  if (planned != _failures.end()) {
    auto failure = std::move(*planned);
    _failures.erase(planned);
    return failure;
  }
  if (std::exchange(trouble.BreakOff, false)) return {.mishap = Mishap::ReplyLost};
  constexpr int sides = 10'000;
  // At 0.05 the limit is 500 of 10,000, and a second roll decides which way is lost. No dice are
  // rolled while this is off, so seeded calls keep their results.
  if (trouble.Flaky > 0 && static_cast<float>(Dice::Range(0, sides)) < trouble.Flaky * sides)
    return {.mishap = Dice::Range(0, 2) == 0 ? Mishap::CallLost : Mishap::ReplyLost};
  return {};
}

GameServer::Reply GameServer::AnswerGame(const Call& call, const Failure& failure) {
  // Used up by this one reply. It comes before the game acts, so the account doesn't change.
  if (int status = std::exchange(trouble.HttpStatus, 0)) return {.status = status, .body = "as asked for"};
  if (call.method == "GET") return File(call.path);
  auto apiName = call.path.starts_with(ApiFolder) ? call.path.substr(ApiFolder.size()) : "";
  std::string text;
  try {
    text = AnswerApi(apiName, call, failure);
  } catch (const Refusal& refusal) {
    // A client that missed a change may well ask for something impossible. The log tells that
    // apart from a refusal that can't be explained this way.
    LogInfo("{}: refused, {}{}", apiName, refusal.what(),
            _isClientBehind ? "" : "; the client is up to date");
    text = ErrorReply(refusal.code);
    // Without a code, only the status tells that it is a refusal.
    if (refusal.code == ErrorCode::SUCCESS)
      return {.status = StatusBadRequest, .body = ByteCompressor::Compress(text)};
  } catch (const FormatError& error) {
    LogWarning("{}: {}", apiName, error.what());
    text = ErrorReply(ErrorCode::SYSTEM_INVALID_PACKET_DATA);
  } catch (const std::exception& error) {
    LogError("{}: {}", apiName, error.what());
    text = ErrorReply(ErrorCode::SYSTEM_ERROR);
  }
  return {.body = ByteCompressor::Compress(text)};
}

std::string GameServer::AnswerApi(const std::string& apiName, const Call& call, const Failure& failure) {
  // These checks come before the account is touched, so a call they refuse changes nothing.
  // Maintenance and version last until they are reset, and a call they refuse doesn't use up the
  // single ErrorCode.
  Demand(!trouble.Maintenance, ErrorCode::SYSTEM_MAINTENANCE);
  CheckVersion(call.version);
  if (int code = std::exchange(trouble.ErrorCode, 0)) throw Refusal(static_cast<ErrorCode>(code));
  Demand(failure.mishap != Mishap::Refused, failure.code);
  auto body = ByteCompressor::Decompress(call.body);
  // Comes before the session check, because signing in is what creates the session.
  if (apiName == Api::User::GetAuthInfo::Request::ApiName) return SignIn(body);
  Demand(_answers.Has(apiName), ErrorCode::SYSTEM_NOT_IMPLEMENTED_CLASS);

  _current = AccountOf(body, call.session);
  std::string text;
  bool isChanged = ChangeAccount([&](Player& player) { text = _answers.Answer(apiName, player, body); });
  // A refusal has thrown by now, so any mishap left means that the reply won't arrive intact. Once
  // set, this stays until the next sign-in.
  if (failure.mishap != Mishap::None) _isClientBehind |= isChanged;
  if (apiName == Api::User::Delete::Request::ApiName) {
    _accounts.erase(_accounts.begin() + static_cast<ptrdiff_t>(_current));
    // One past the end stands for no current account; AccountAtHand then opens a new one.
    _current = _accounts.size();
    Save();
  }
  return text;
}

bool GameServer::Knows(const std::string& apiName) const {
  // Signing in is handled by AnswerApi itself and isn't among the registered answers.
  return _answers.Has(apiName) || apiName == Api::User::GetAuthInfo::Request::ApiName;
}

bool GameServer::ChangeAccount(const std::function<void(Player&)>& change) {
  // Works on the stored account, before the snapshot: what merely the time brings doesn't count as
  // a change, and stays even if the change throws.
  Player(CurrentAccount(), Now(), _accounts).PassTime();
  auto before = ToJson(CurrentAccount());
  auto account = FromJson<Account>(before);
  Player player(account, Now(), _accounts);
  change(player);
  // Comparing the texts finds a difference in any field that is written as JSON, without the
  // answers having to report what they did.
  if (ToJson(account) == before) return false;
  CurrentAccount() = std::move(account);
  Save();
  return true;
}

void GameServer::CheckVersion(const std::string& version) const {
  if (trouble.RequiredVersion.empty()) return;
  int has[3] = {}, needs[3] = {};
  // Parts that are missing or unreadable stay 0, so "2.1" counts as 2.1.0.
  std::sscanf(version.c_str(), "%d.%d.%d", &has[0], &has[1], &has[2]);
  std::sscanf(trouble.RequiredVersion.c_str(), "%d.%d.%d", &needs[0], &needs[1], &needs[2]);
  constexpr ErrorCode codes[] = {ErrorCode::SYSTEM_MISMACH_VERSION_HEIGHT,
                                 ErrorCode::SYSTEM_MISMACH_VERSION_MIDDLE,
                                 ErrorCode::SYSTEM_MISMACH_VERSION_LOW};
  for (int i = 0; i < 3; ++i) {
    // The first part that differs decides. If 1.4.0 is required, 2.0.0 passes at once, while 1.3.9
    // is refused at its middle part.
    if (has[i] > needs[i]) return;
    Demand(has[i] == needs[i], codes[i]);
  }
}

// Makes the account at the member's first visit.
std::string GameServer::SignIn(std::string_view body) {
  auto request = FromJson<Api::User::GetAuthInfo::Request>(body);
  Demand(!request.VID.empty(), ErrorCode::SYSTEM_INVALID_ARGUMENT);
  auto found = std::ranges::find(_accounts, request.VID, &Account::MemberId);
  if (found == _accounts.end()) {
    // An account without a member, always the last one, was opened ahead by a command and goes to
    // whoever signs in first.
    if (_accounts.empty() || !_accounts.back().MemberId.empty()) OpenAccount();
    found = std::prev(_accounts.end());
    found->MemberId = request.VID;
    found->Info.MarketId = request.StoreType;
  }
  // Others may know the member's id.
  if (found->MemberKey.empty()) found->MemberKey = request.SessionKey;
  Demand(found->MemberKey == request.SessionKey, ErrorCode::SYSTEM_INVALID_SESSION_KEY);
  // The reply that told of them may have been lost.
  std::ranges::move(std::exchange(found->ToldOffers, {}), std::back_inserter(found->NewOffers));
  _isClientBehind = false;
  _current = static_cast<size_t>(found - _accounts.begin());
  // Sessions aren't part of the account file, so after a restart a client has to sign in again
  // before its calls are accepted.
  _sessions[found->Info.AccountIdx] = request.SessionKey;
  Save();
  Api::User::GetAuthInfo::Response response;
  response.AccountIdx = found->Info.AccountIdx;
  response.Nickname = found->Info.Nickname;
  response.VID = found->MemberId;
  return ToJson(response);
}

int64_t GameServer::NextAccountId() const {
  int64_t last = 0;
  for (auto& account : _accounts) last = std::max(last, account.Info.AccountIdx);
  // One more than the highest: after 1, 2 and 5 comes 6, and the first account gets 1.
  return last + 1;
}

void GameServer::AddRivals(int count) {
  AccountAtHand();
  for (int number = 1; number <= count; ++number) {
    Account rival;
    rival.Info.AccountIdx = NextAccountId();
    Player player(rival, Now(), _accounts);
    player.Begin();
    BecomeRival(player, number);
    // In front, because the last account may be waiting for its member.
    _accounts.insert(_accounts.begin(), std::move(rival));
    // Follows the same account, which each insertion in front moves up by one: from 0, three
    // rivals take it to 3. That is why an account is made sure of at the start.
    ++_current;
  }
}

void GameServer::OpenAccount() {
  // An occasion of its own, so the new account doesn't depend on which call or command opened it.
  SeedDice("a new account");
  Account account;
  account.Info.AccountIdx = NextAccountId();
  Player player(account, Now(), _accounts);
  player.Begin();
  BecomeSamplePlayer(player, std::exchange(_settings.player, "new"));
  _current = _accounts.size();
  _accounts.push_back(std::move(account));
}

Account& GameServer::AccountAtHand() {
  if (_current >= _accounts.size()) OpenAccount();
  return CurrentAccount();
}

size_t GameServer::AccountOf(const std::string& body, const std::string& session) const {
  auto id = FromJson<BaseRequest>(body).AccountIdx;
  auto known = _sessions.find(id);
  // An unknown account and a wrong session get the same code. Just after a valid session does a
  // missing account, such as a deleted one, get another.
  Demand(known != _sessions.end() && known->second == session, ErrorCode::SYSTEM_INVALID_SESSION_KEY);
  for (size_t i = 0; i < _accounts.size(); ++i)
    if (_accounts[i].Info.AccountIdx == id) return i;
  throw Refusal(ErrorCode::SYSTEM_NOT_FOUND_USER_DATA);
}

// While the disk is full play goes on, and this is tried again until there is room.
void GameServer::Save() {
  if (_settings.accountFile.empty()) return;
  AccountFile file;
  file.Accounts = _accounts;
  try {
    Files::Write(_settings.accountFile, ToJson(file, true));
    _isUnsaved = false;
  } catch (const FileError& error) {
    // Logs the first failure alone, since the attempt may be repeated every frame.
    if (!std::exchange(_isUnsaved, true)) LogError("the accounts aren't saved yet: {}", error.what());
  }
}

GameServer::Reply GameServer::File(const std::string& path) const {
  if (path == "ConnectionInfo.json") {
    ConnectionInfo info;
    info.Target = EnumName(Api::Env::BuildStage);
    info.ApiUrl = info.DebugUrl = Address() + std::string(ApiFolder);
    info.MasterUrl = Address() + std::string(MasterFolder);
    info.ResourceAndroidUrl = Address() + std::string(BundleFolder);
    return {.body = ToJson(std::vector{info})};
  }
  // Without a content folder, or for a path that isn't an inner one, nothing is read or written. A
  // picture is still painted then, just not kept.
  bool isInFolder = !_settings.contentFolder.empty() && Files::IsInnerPath(path);
  auto file = _settings.contentFolder + "/" + path;
  auto bytes = isInFolder ? Files::Read(file) : std::nullopt;
  if (!bytes && path.starts_with(PictureFolder)) {
    bytes = PaintPicture(path);
    try {
      if (isInFolder) Files::Write(file, *bytes);  // for all servers, until the content is packed again
    } catch (const FileError& error) {
      LogWarning("a picture isn't kept: {}", error.what());
    }
  }
  if (!bytes) return {.status = StatusNotFound};
  return {.body = std::move(*bytes), .type = "application/octet-stream"};
}

}  // namespace Sandbox

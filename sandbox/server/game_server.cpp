#include "game_server.h"

#include <httplib.h>

#include "api/env/connect.h"
#include "api/user/user_endpoints.h"
#include "engine/core/loop.h"
#include "engine/draw/soft_renderer.h"
#include "engine/draw/stand_in.h"
#include "engine/io/files.h"
#include "framework/data/network/byte_compressor.h"

namespace Sandbox {
namespace {

constexpr std::string_view ApiFolder = "api/", MasterFolder = "master/dev/",
                           BundleFolder = "assetbundle/dev/android/", PictureFolder = "pictures/";
constexpr int NotFound = 404, Unavailable = 503;

struct AccountFile {
  FIELDS((std::vector<Account>, Accounts))
};

// What events look like: a stand-in for each name, since there is no art.
std::string PaintPicture(const std::string& path) {
  glm::vec2 size = path.find("/Bg") == path.npos ? glm::vec2(720, 270) : glm::vec2(540, 960);
  Texture picture(static_cast<int>(size.x), static_cast<int>(size.y));
  SoftRenderer renderer;
  {
    Painter painter(&picture, size, Painter::ScreenView(size), &renderer);
    DrawStandIn(painter, *Sprite::StandIn(AssetPathOf(path)), {{0, 0}, size}, Color::white);
  }
  return picture.EncodePng();
}

std::string ErrorReply(ErrorCode code) {
  BaseResponse response;
  response.ErrorCode = static_cast<uint32_t>(code);
  response.ErrorMessage = EnumName(code);
  return ToJson(response);
}

}  // namespace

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
  if (auto text = Files::Read(_settings.accountFile)) _accounts = FromJson<AccountFile>(*text).Accounts;

  auto& http = _listener->http;
  http.set_keep_alive_max_count(1);  // idle connections would hold up the end
  auto answer = [this](const httplib::Request& request, httplib::Response& response) {
    auto reply = Ask({.method = request.method,
                      .path = request.path.substr(1),
                      .body = request.body,
                      .session = request.get_header_value("SessionKey"),
                      .version = request.get_header_value("ApplicationVersion")});
    std::this_thread::sleep_for(std::chrono::milliseconds(reply.delay));
    response.status = reply.status;
    if (!reply.breakOff) return response.set_content(std::move(reply.body), reply.type.c_str());
    auto size = reply.body.size();
    auto sendHalf = [body = std::move(reply.body)](size_t, size_t, httplib::DataSink& sink) {
      sink.write(body.data(), body.size() / 2);
      return false;
    };
    response.set_content_provider(size, reply.type.c_str(), sendHalf);
  };
  http.Get(".*", answer);
  http.Post(".*", answer);
  bool isBound = true;
  if (_settings.port)
    isBound = http.bind_to_port("127.0.0.1", _port = _settings.port);
  else
    _port = http.bind_to_any_port("127.0.0.1");
  if (!isBound || _port <= 0) throw std::runtime_error(fmt::format("port {} is taken", _settings.port));
  _listener->thread = std::thread([this] { _listener->http.listen_after_bind(); });
  while (!http.is_running()) std::this_thread::yield();
  _frames = EveryFrame().Subscribe([this] { AnswerCalls(); });
}

GameServer::~GameServer() {
  {
    std::lock_guard lock(_mutex);
    _closed = true;
    for (auto& call : _calls) call.reply.set_value({.status = Unavailable});
  }
  _listener->http.stop();
  _listener->thread.join();
}

GameServer::Reply GameServer::Ask(Call call) {
  auto reply = call.reply.get_future();
  {
    std::lock_guard lock(_mutex);
    if (_closed) return {.status = Unavailable};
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
    calls.swap(_calls);
  }
  for (auto& call : calls) {
    auto reply = Answer(call);
    reply.delay = trouble.Delay;
    reply.breakOff = std::exchange(trouble.BreakOff, false);
    call.reply.set_value(std::move(reply));
  }
}

GameServer::Reply GameServer::Answer(const Call& call) {
  if (call.path == "trouble") {
    trouble = FromJson<Trouble>(call.body);
    return {};
  }
  if (int status = std::exchange(trouble.HttpStatus, 0)) return {.status = status, .body = "as asked for"};
  if (call.method == "GET") return File(call.path);
  auto apiName = call.path.starts_with(ApiFolder) ? call.path.substr(ApiFolder.size()) : "";
  std::string text;
  try {
    text = AnswerApi(apiName, call);
  } catch (const Refusal& refusal) {
    LogInfo("{}: refused, {}", apiName, refusal.what());
    text = ErrorReply(refusal.code);
  } catch (const FormatError& error) {
    LogWarning("{}: {}", apiName, error.what());
    text = ErrorReply(ErrorCode::SYSTEM_INVALID_PACKET_DATA);
  } catch (const std::exception& error) {
    LogError("{}: {}", apiName, error.what());
    text = ErrorReply(ErrorCode::SYSTEM_ERROR);
  }
  return {.body = ByteCompressor::Compress(text)};
}

std::string GameServer::AnswerApi(const std::string& apiName, const Call& call) {
  Demand(!trouble.Maintenance, ErrorCode::SYSTEM_MAINTENANCE);
  CheckVersion(call.version);
  if (int code = std::exchange(trouble.ErrorCode, 0)) throw Refusal(static_cast<ErrorCode>(code));
  auto body = ByteCompressor::Decompress(call.body);
  if (apiName == Api::User::GetAuthInfo::Request::ApiName) return SignIn(body);
  Demand(_answers.Has(apiName), ErrorCode::SYSTEM_NOT_IMPLEMENTED_CLASS);

  _current = AccountOf(body, call.session);
  auto account = FromJson<Account>(ToJson(CurrentAccount()));  // a refusal leaves the real one as it is
  Player player(account, Now(), _accounts);
  player.PassTime();
  auto text = _answers.Answer(apiName, player, body);
  CurrentAccount() = std::move(account);
  if (apiName == Api::User::Delete::Request::ApiName)
    _accounts.erase(_accounts.begin() + static_cast<ptrdiff_t>(_current));
  Save();
  return text;
}

void GameServer::CheckVersion(const std::string& version) const {
  if (trouble.RequiredVersion.empty()) return;
  int has[3] = {}, needs[3] = {};
  std::sscanf(version.c_str(), "%d.%d.%d", &has[0], &has[1], &has[2]);
  std::sscanf(trouble.RequiredVersion.c_str(), "%d.%d.%d", &needs[0], &needs[1], &needs[2]);
  constexpr ErrorCode codes[] = {ErrorCode::SYSTEM_MISMACH_VERSION_HEIGHT,
                                 ErrorCode::SYSTEM_MISMACH_VERSION_MIDDLE,
                                 ErrorCode::SYSTEM_MISMACH_VERSION_LOW};
  for (int i = 0; i < 3; ++i) {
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
    Account account;
    account.MemberId = request.VID;
    for (auto& other : _accounts)
      account.Info.AccountIdx = std::max(account.Info.AccountIdx, other.Info.AccountIdx);
    ++account.Info.AccountIdx;
    account.Info.MarketId = request.StoreType;
    account.Info.Nickname = _settings.nickname;
    Player(account, Now(), _accounts).Begin();
    _accounts.push_back(std::move(account));
    found = std::prev(_accounts.end());
  }
  _current = static_cast<size_t>(found - _accounts.begin());
  _sessions[found->Info.AccountIdx] = request.SessionKey;
  Save();
  Api::User::GetAuthInfo::Response response;
  response.AccountIdx = found->Info.AccountIdx;
  response.Nickname = found->Info.Nickname;
  response.VID = found->MemberId;
  return ToJson(response);
}

size_t GameServer::AccountOf(const std::string& body, const std::string& session) const {
  auto id = FromJson<BaseRequest>(body).AccountIdx;
  auto known = _sessions.find(id);
  Demand(known != _sessions.end() && known->second == session, ErrorCode::SYSTEM_INVALID_SESSION_KEY);
  for (size_t i = 0; i < _accounts.size(); ++i)
    if (_accounts[i].Info.AccountIdx == id) return i;
  throw Refusal(ErrorCode::SYSTEM_NOT_FOUND_USER_DATA);
}

void GameServer::Save() const {
  if (_settings.accountFile.empty()) return;
  AccountFile file;
  file.Accounts = _accounts;
  Files::Write(_settings.accountFile, ToJson(file, true));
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
  if (path.starts_with(PictureFolder)) return {.body = PaintPicture(path), .type = "image/png"};
  auto bytes = _settings.contentFolder.empty() || !Files::IsInnerPath(path)
                   ? std::nullopt
                   : Files::Read(_settings.contentFolder + "/" + path);
  if (!bytes) return {.status = NotFound};
  return {.body = std::move(*bytes), .type = "application/octet-stream"};
}

}  // namespace Sandbox

/*
 * Compares what the running client holds with what a new login to the same account would give it.
 * Each side is flattened into a map from dotted names to values. For the second side the global
 * singletons are copied away, emptied and filled by a login that must finish within the call;
 * scope guards then put the first client's state back. Only after that are the two maps pruned and
 * compared, name by name.
 */
#include "app/journey/fresh_login.h"

#include "api/durirude/durirude_use_cases.h"
#include "api/gacha/gacha_use_cases.h"
#include "api/karma/karma_use_cases.h"
#include "api/mini_game/mini_game_use_cases.h"
#include "api/shop/shop_use_cases.h"
#include "api/upward.h"
#include "api/user/login_use_case.h"
#include "common/presenter/scopes.h"
#include "core/badges/game_red_dot_manager.h"
#include "engine/core/text.h"
#include "engine/io/http_lockstep.h"
#include "engine/reflect/json.h"
#include "framework/data/config/config.h"
#include "framework/data/config/server_time.h"
#include "scenes/lobby/lobby_use_case.h"
#include "userdata/account/user_recovery_model.h"
#include "userdata/device/user_game_save_data.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

using Facts = std::map<std::string, Value>;

// Gives back what it has kept of something when it goes.
template <class T>
class Kept {
 public:
  // The value is copied as it is now, and the destructor writes that copy back however the scope
  // is left, also by an exception.
  explicit Kept(T& place) : _place(place), _value(place) {}
  Kept(const Kept&) = delete;
  ~Kept() { _place = _value; }

 private:
  T& _place;
  T _value;
};

template <class Hook>
class Replaced {
 public:
  // The old hook is kept in the initializer, before the body assigns the new one; otherwise the
  // replacement itself would be put back.
  template <class Function>
  Replaced(Hook& hook, Function function) : _kept(hook) {
    hook = function;
  }

 private:
  Kept<Hook> _kept;
};

// Zero, null, empty text, and lists or objects made of nothing else count as nothing: {"Count": 0,
// "Names": []} does. Empty ones pass because all_of holds for an empty range.
bool IsNothing(const Value& value) {
  if (value.IsList()) return std::ranges::all_of(value.AsList(), &IsNothing);
  if (value.IsObject())
    return std::ranges::all_of(value.AsMembers(), [](auto& member) { return IsNothing(member.second); });
  return value.IsNull() || (value.IsString() ? value.AsString().empty() : value.AsDouble() == 0);
}

// A record that tells nothing but its key stands for what there is none of.
bool IsNothingBut(const std::string& key, const Value& record) {
  // Under the key "abc", {"Id": "abc", "Count": 0} tells only that the key exists, so Collect
  // leaves it out; with a Count of 2 it stays.
  return record.IsObject() && std::ranges::all_of(record.AsMembers(), [&](auto& member) {
           auto& value = member.second;
           return IsNothing(value) || value.AsString() == key;
         });
}

// Joins the keys with dots: {"Shop": {"Items": {"7002": {"Count": 1}}}} becomes
// Shop.Items.7002.Count = 1. Leaves that are nothing get no entry, so a zero on one side equals a
// missing field on the other. List entries are named by position, so another order shows as a
// difference.
void Collect(const Value& value, const std::string& name, Facts& facts) {
  if (value.IsObject()) {
    for (auto& [key, member] : value.AsMembers())
      if (!IsNothingBut(key, member)) Collect(member, name.empty() ? key : name + "." + key, facts);
  } else if (value.IsList()) {
    auto& list = value.AsList();
    for (size_t i = 0; i < list.size(); ++i) Collect(list[i], fmt::format("{}.{}", name, i), facts);
  } else if (!IsNothing(value)) {
    facts[name] = value;
  }
}

// What has come back since the last reply counts, so only the moment tells when they are full.
void CollectTickets(Facts& facts) {
  // Has to run after Collect, so that values reckoned for this moment replace any stored under the
  // same names. With 90 seconds left at 12:00:00, StampTime becomes 12:01:30; with none left it is
  // empty.
  for (auto& ticket : UserRecoveryUseCase().GetAll()) {
    auto name = fmt::format("Recovery.Items.{}.", static_cast<int>(ticket->RecoveryType));
    int left = ticket->CalcSecondsUntilFillPoint();
    facts[name + "CurrentPoint"] = ticket->GetPointByTimeElapsed();
    facts[name + "StampTime"] = left > 0 ? ServerTime::NowDateTime().AddSeconds(left).Format() : "";
  }
}

Facts HeldNow() {
  Facts facts;
  Collect(ToValue(RepositoryMain::Instance()), "", facts);
  CollectTickets(facts);
  Collect(ToValue(GameDataManager::Instance()), "State", facts);
  Collect(ToValue(UserGameSaveData::Instance().SpinEvent), "Spin", facts);
  for (auto& [kind, keys] : GameRedDotManager::Instance().GetAll())
    for (auto& key : keys) facts[fmt::format("Badge.{}.{}", EnumName(kind), key)] = true;
  return facts;
}

std::string Text(const Value& value) { return IsNothing(value) ? "none" : WriteJson(value); }

std::optional<DateTime> MomentIn(const Value& value) {
  constexpr int64_t leastTicks = 100'000'000'000'000;
  DateTime moment;
  if (value.IsInt() && value.AsInt() > leastTicks) return DateTime{value.AsInt()};
  return value.IsString() && DateTime::Parse(value.AsString(), moment) ? std::optional(moment) : std::nullopt;
}

// The server tells how long something lasts, and each client reckons the end by itself. What has ended may
// have done so at any time.
bool IsSame(const Value& mine, const Value& fresh) {
  constexpr double clocksDiffer = 10;  // seconds, after a slow reply
  auto a = MomentIn(mine), b = MomentIn(fresh);
  if (!a || !b) return Text(mine) == Text(fresh);
  auto now = ServerTime::NowDateTime().AddSeconds(clocksDiffer);
  // Future ends at 12:00:04 and 12:00:11 are 7 seconds apart and count as the same; at 10 seconds
  // apart they would differ. Two ends that have passed match at any distance, but only where this
  // client holds a text, not ticks.
  bool haveEnded = mine.IsString() && *a <= now && *b <= now;
  return haveEnded || std::abs((*a - *b).TotalSeconds()) < clocksDiffer;
}

struct Allowance {
  std::string_view part, reason;  // of the name
};
// A part may stand anywhere in the name, so one that is too short would also hide differences in
// unrelated facts.
constexpr Allowance allowances[] = {
    {"User.Entity.AccountCreateTime", "the moment of each login"},
    {"Gacha.Items", "each visit to the summons reads them"},
    {"State.MailRewardCount", "counted when the mail is opened"},
    {"State.IsGuideMission", "each start takes the guide for open until the lobby has read it"},
    {".IsNew", "the server tells once of an offer that has still to be announced"},
    {"Badge.CharacterNew", "the server doesn't know at what the player has looked"},
    {"Badge.CharacterGachaNew", "the same"},
    {"Badge.ProfileLobbyCharacter", "the same"},
    {"Badge.ProfileImage", "the same"},
    {"Badge.ProfileFrame", "the same"},
};
// Until the next visit to the lobby.
constexpr Allowance lags[] = {
    {"Mission.Items", "each list of missions reads them as it opens"},
    {"Badge.", "the lobby works out most of them"},
    {"State.LastMailIdx", "it tells of new mail"},
    {"User.Entity.Adventure", "it opens the adventure"},
    {".DescKey", "it reads the tab of a new offer"},
    {".HeaderImage", "the same"},
    {".HeaderCharacter", "the same"},
    {".NameKey", "the same"},
    {".NoticeDescKey", "the same"},
    {".Sequence", "the same"},
    {".IncreaseMaxPoint", "it raises the tickets' maximum for a new membership"},
    {".StampTime", "and with it the time until they are full"},
};

bool MayDiffer(const std::string& name, LobbyVisit visit) {
  auto isMeant = [&](auto& allowance) { return name.find(allowance.part) != name.npos; };
  return std::ranges::any_of(allowances, isMeant) ||
         (visit == LobbyVisit::Past && std::ranges::any_of(lags, isMeant));
}

Value Of(const Facts& facts, const std::string& name) {
  auto fact = facts.find(name);
  return fact == facts.end() ? Value() : fact->second;
}

// What was bought for the last time, or whose sale has ended, may not be listed any more.
void ForgetSoldOut(Facts& here, const Facts& there) {
  // These are the first client's products, as HeldAfterLogin has put its repository back before
  // this runs.
  for (auto& product : ShopUseCase().GetAll()) {
    auto name = fmt::format("Shop.Items.{}.", product->Product->ProductId);
    bool isGone = product->IsBought(nullptr) || product->IsOver();
    if (!isGone || there.contains(name + "Product.ProductId")) continue;
    // The dot that ends the name keeps product 70 from taking the facts of product 700 along.
    std::erase_if(here, [&](auto& fact) { return fact.first.starts_with(name); });
  }
}

// The lobby raises the highest number of tickets after a membership was bought. Until then they are full
// earlier.
void ForgetTicketsOfNewMembers(Facts& here, Facts& there) {
  auto maximum = "Recovery.Items.1.IncreaseMaxPoint";
  // With unequal maximums the tickets go from both maps, since facts left on one side alone would
  // be reported as differences.
  if (IsSame(Of(here, maximum), Of(there, maximum))) return;
  for (auto* facts : {&here, &there})
    std::erase_if(*facts, [](auto& fact) { return fact.first.starts_with("Recovery."); });
}

// What is held that a login doesn't read, but the first visit of a screen.
struct Visited {
  // Starts with every menu, and the constructor's body strikes out those without products. The
  // members read the live singletons, so this must be built before they are emptied.
  std::vector<ShopMenuType> shops = EnumValues<ShopMenuType>();
  std::map<ShopMenuType, int> events = GameDataManager::Instance().HeldEvents;  // whose shops they are
  bool summons = !GachaUseCase().GetAll().empty();
  bool karmaShop = !KarmaUseCase().GetAll().empty();
  bool tower = RepositoryMain::Instance().Durirude.Get() != nullptr;

  Visited() {
    std::erase_if(shops, [](auto menu) { return ShopUseCase().GetCount(menu) == 0; });
  }
};

Task<> OpenShopAsync(ShopMenuType menu, int eventId) {
  // Relies on the order of the enum: menus before Bingo are read by their kind alone, the others
  // need an event's id. With an id of 0 nothing is asked.
  if (menu < ShopMenuType::Bingo)
    co_await Api::Shop::Info::UseCase::ConnectAsync(menu);
  else if (eventId != 0)
    co_await Api::MiniGame::GetEventShop::UseCase::ConnectAsync(eventId, menu);
}

Task<> LogInAsync(Visited visited) {
  co_await LoginUseCase::LoginAsync();
  co_await ScLobbyUseCase::UpdateLobbyInfoAsync();
  for (auto menu : visited.shops)
    if (ShopUseCase().GetCount(menu) == 0) co_await OpenShopAsync(menu, visited.events[menu]);
  if (visited.summons) co_await Api::Gacha::Info::UseCase::ConnectAsync();
  if (visited.karmaShop) co_await Api::Karma::Info::UseCase::ConnectAsync();
  if (visited.tower) co_await Api::Durirude::Info::UseCase::ConnectAsync();
  GameRedDotManager::Instance().Update(*UserDataUseCase().GetModel());
}

Facts HeldAfterLogin() {
  HttpAtOnce atOnce;
  Visited visited;
  auto now = ServerTime::Now();
  // Declared ahead of the guards below, so it runs after them: by then UserGameSaveData holds the
  // first client's marks again, and Save writes those.
  auto restoring = Finally([now] {
    ServerTime::SetNow(now);
    UserGameSaveData::Instance().Save();
  });
  Kept keptMarks(UserGameSaveData::Instance());
  Kept keptAccount(RepositoryMain::Instance());
  Kept keptState(GameDataManager::Instance());
  Kept keptBadges(GameRedDotManager::Instance());
  Kept keptEntry(ServerTime::EnterLobbyTime);
  RepositoryMain::Reset();
  ServerTime::EnterLobbyTime = {};
  GameDataManager::Instance() = {};
  GameDataManager::Instance().Initialize();
  GameRedDotManager::Instance().Initialize();

  Replaced noReport(Api::ReportLogin, [] {});
  Replaced noSession(Api::StartSession, [](auto&) {});
  Replaced ownAccount(GetHeaderUserModel, [] { return UserDataUseCase().GetModel(); });
  Replaced ownTickets(Api::GetHeaderRecoveryModel, [] { return nullptr; });
  auto& address = Config::Instance()->Network.BaseURL;
  Kept keptAddress(address);
  // Must be changed before LogInAsync starts, because its calls go out at once. A path /api/User
  // becomes /trial/User.
  address = ReplaceAll(address, "/api/", "/trial/");

  auto login = LogInAsync(visited);
  // The task has run as far as it can by now. One that is still suspended would need a later
  // frame, and the singletons can't stay exchanged until then; the throw unwinds through the
  // guards, which restore them.
  if (!login.Done()) throw std::runtime_error("the second login waits for something");
  login.Get();
  // The result is gathered before the guards' destructors run, so it describes the second login.
  return HeldNow();
}

}  // namespace

std::vector<std::string> DifferencesFromFreshLogin(LobbyVisit visit) {
  auto here = HeldNow(), there = HeldAfterLogin();
  ForgetSoldOut(here, there);
  if (visit == LobbyVisit::Past) ForgetTicketsOfNewMembers(here, there);
  // Joins the names of both sides, so that a fact which only one of them holds is compared too,
  // against a null value.
  auto names = here;
  names.insert(there.begin(), there.end());
  std::vector<std::string> lines;
  for (auto& entry : names) {
    auto& name = entry.first;
    auto mine = Of(here, name), fresh = Of(there, name);
    if (!IsSame(mine, fresh) && !MayDiffer(name, visit))
      lines.push_back(fmt::format("{}: {} here, {} after a login", name, Text(mine), Text(fresh)));
  }
  return lines;
}

}  // namespace Korvane

#include "app/journey/steps/player_steps.h"

#include <fmt/ranges.h>

#include "app/journey/account_facts.h"
#include "app/journey/fresh_login.h"
#include "app/journey/journey.h"
#include "app/journey/laws/purse_law.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/home.h"
#include "app/journey/steps/sandbox_commands.h"
#include "common/navigation/scene_move.h"
#include "core/app.h"
#include "core/state/tutorials.h"
#include "engine/core/loop.h"
#include "engine/reflect/json.h"
#include "framework/data/config/day_change.h"
#include "framework/data/network/lost_replies.h"
#include "userdata/repositories/repository_main.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

struct ServerReport {
  FIELDS((ServerAccount, Account), (bool, IsClientBehind))
};

// Nothing on another server than the sandbox's.
Task<std::optional<ServerReport>> AskForAccountAsync(Step step) {
  auto reply = co_await TryCommandAsync(step, {"account"});
  co_return reply ? std::optional(FromJson<ServerReport>(*reply)) : std::nullopt;
}

void SayNotCompared() { fmt::print("account not compared\n"); }

// A new player has a name before his first login, but no main menu.
bool IsPastLogin() { return RepositoryMain::Instance().User.Get() && App::MainMenu && !IsAtStart(); }

Task<> LogInAnewAsync(Step step) {
  if (IsPastLogin()) {
    co_await GoHomeAsync(step);
    SceneMove::ToTitle();
    co_await step.WaitFor([] { return IsScene("ScTitle"); });
  }
  co_await GoHomeAsync(step);
}

// Its check-in: that of a new day, or the first of all, which waits for the end of the lessons.
bool HasLobbyGifts() {
  bool isFirst =
      Tutorials::IsMandatoryTutorialComplete() && GameDataManager::Instance().AttendanceData.empty();
  return isFirst || HasDayChangedSinceLobby();
}

// Some screens count a gain only when they have shown it, and the two clocks refill a ticket a moment apart:
// so a difference has to last.
Task<> AwaitAgreementAsync(Step step, bool mayFallBehind, LobbyVisit visit = LobbyVisit::Past) {
  double end = Time::Now(Clock::Unscaled) + step.within;
  while (true) {
    auto report = co_await AskForAccountAsync(step);
    if (!report) co_return SayNotCompared();
    bool isBehind = report->IsClientBehind || LostReplies::Any();
    if (mayFallBehind && (isBehind || HasLobbyGifts())) co_return;
    auto differences = DifferencesFrom(report->Account);
    if (differences.empty()) differences = DifferencesFromFreshLogin(visit);
    if (differences.empty()) break;
    if (Time::Now(Clock::Unscaled) >= end)
      step.Fail(
          fmt::format("the client's account is not the server's:\n  {}\n", fmt::join(differences, "\n  ")));
    co_await Delay(1, Clock::Unscaled);
  }
  fmt::print("account as on the server\n");
}

Task<> EnterLobbyAsync(Step step) {
  if (WaitingPopup()) DistrustBalances();  // no player gets past what it tells
  SceneMove::ToLobby();
  co_await GoHomeAsync(step);
}

Task<> ExpectServersAccountAsync(Step step) {
  if (!IsPastLogin()) step.Fail("nobody is logged in");
  if (HasLobbyGifts()) co_await EnterLobbyAsync(step);
  auto report = co_await AskForAccountAsync(step);
  if ((report && report->IsClientBehind) || LostReplies::Any()) {
    co_await HealServerAsync(step);
    co_await LogInAnewAsync(step);
  }
  co_await AwaitAgreementAsync(step, false);
}

Task<> ExpectDifferenceAsync(Step step) {
  auto report = co_await AskForAccountAsync(step);
  if (!report) co_return SayNotCompared();
  auto differences = DifferencesFrom(report->Account);
  std::ranges::copy(DifferencesFromFreshLogin(LobbyVisit::Past), std::back_inserter(differences));
  auto all = fmt::format("{}", fmt::join(differences, "\n  "));
  if (all.find(step.Word(2)) == all.npos) step.Fail(fmt::format("the differences are:\n  {}\n", all));
}

Task<> CompareAtRestAsync(Step step) {
  double end = Time::Now(Clock::Unscaled) + step.within;
  co_await Until([end] { return IsAtRest() || Time::Now(Clock::Unscaled) >= end; });
  if (!IsPastLogin() || !IsAtRest() || IsScene("ScBattle")) co_return SayNotCompared();
  co_await ExpectServersAccountAsync(step);
  co_await HealServerAsync(step);  // or the visit may not come to its end
  co_await EnterLobbyAsync(step);
  co_await AwaitAgreementAsync(step, false, LobbyVisit::JustNow);
}

void RestartGame(const Step& step) {
  step.journey->CheckFaults();
  step.journey->restartLine = step.line + 1;
}

void CloseGame(const Step& step) {
  RestartGame(step);
  step.journey->isClosed = true;
}

// The line is meant for ./play, which has told the server before the game starts.
void NamePlayer(const Step&) {}

constexpr double SecondsToAgree = 12;

[[maybe_unused]] const bool playerSteps =
    AddSteps({{.form = "player new|starter|veteran", .play = AtOnce(&NamePlayer), .isSetting = true},
              {"restart", AtOnce(&RestartGame)},
              {"close", AtOnce(&CloseGame)},
              {"login", &LogInAnewAsync},
              {"expect difference TEXT", &ExpectDifferenceAsync},
              {"expect account", &ExpectServersAccountAsync, SecondsToAgree}}) &&
    AddClosingStep(100, {"compare with the server", &CompareAtRestAsync, SecondsToAgree});

}  // namespace

Task<> CompareUnlessBehindAsync(Step step) {
  if (IsPastLogin() && !HasLobbyGifts()) co_await AwaitAgreementAsync(step, true);
}

}  // namespace Korvane

#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/home.h"
#include "app/journey/steps/player_steps.h"
#include "app/journey/steps/whims.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "framework/data/config/server_time.h"

namespace Korvane {
namespace {

bool IsDayAboutToEnd() {
  constexpr double soon = 4;  // seconds
  if (IsAtStart() || ServerTime::EnterLobbyTime <= DateTime()) return false;
  auto now = ServerTime::NowDateTime();
  return (ServerTime::ResetAfter(now) - now).TotalSeconds() < soon;
}

// Follows his whims, and sees to it that the game never leaves him stuck.
class Wanderer {
 public:
  explicit Wanderer(Step step) : _step(std::move(step)), _whims(WithTimeForABattle(_step)) {}

  Task<> WanderAsync(int actions) {
    ScopedSubscription watching = EveryFrame().Subscribe([this] {
      if (IsInputFree()) _freeAt = Now();
      if (IsAtRest()) _restAt = Now();
    });
    for (int i = 0; i < actions; ++i) {
      co_await _whims.ActAsync();
      // One action in three follows at once, whatever is under way.
      if (Random::Range(0, 3) > 0) {
        co_await Frames(Random::Range(1, 12));
        co_await Until([this] { return IsInputFree() || Now() - _freeAt > longestWait; });
      }
      CheckWaits();
      co_await LookAroundAsync();
    }
    co_await _whims.RestAsync();
    co_await While(&IsDayAboutToEnd);  // which would otherwise cut into the journey's next steps
  }

 private:
  static constexpr double longestWait = 30;  // seconds
  static constexpr int longestStay = 120;    // actions on one screen
  static constexpr int checkInterval = 25;   // actions

  static double Now() { return Time::Now(Clock::Unscaled); }
  static Step WithTimeForABattle(Step step) {
    step.within = 1800;
    return step;
  }

  void CheckWaits() const {
    if (Now() - _freeAt > longestWait)
      _step.Fail(fmt::format("input is blocked for {} seconds", longestWait));
    if (Now() - _restAt > longestWait) _step.Fail(fmt::format("something loads for {} seconds", longestWait));
  }

  Task<> LookAroundAsync() {
    auto* screen = ScreenInFront();
    int id = screen ? screen->Id() : 0;
    _stay = std::exchange(_screenId, id) == id ? _stay + 1 : 0;
    // Where chance finds no way out, a player who looks for one must.
    if (_stay >= longestStay) {
      _stay = 0;
      fmt::print("looks for the way home\n");
      co_await GoHomeAsync(_step);
    }
    if (++_unchecked < checkInterval || !IsAtRest()) co_return;
    _unchecked = 0;
    for (auto& text : TextsOnScreen())
      if (IsUnfinished(text)) LogError("a label shows \"{}\"", text);
    // A run is settled at its end, and a changed team is sent when its screen is left.
    if (IsScene("ScBattle") || IsScene("ScBattleReady") || WaitingPopup()) co_return;
    if (IsScene("ScLobby") && Time::Scale() != 1) _step.Fail("the lobby's time runs at the battle's pace");
    co_await CompareUnlessBehindAsync(_step);
  }

  Step _step;
  Whims _whims;
  double _freeAt = Now(), _restAt = Now();  // when input was last free, and when nothing loaded
  int _screenId = 0, _stay = 0, _unchecked = 0;
};

Task<> Stray(Step step) {
  step.journey->isQuitIgnored = true;
  Wanderer wanderer(step);
  co_await wanderer.WanderAsync(step.Integer(1));
}

Task<> Wander(Step step) {
  co_await Stray(step);
  co_await GoHomeAsync(step);
  step.journey->isQuitIgnored = false;
}

[[maybe_unused]] const bool wanderSteps = AddSteps({{"wander NUMBER", &Wander}, {"stray NUMBER", &Stray}});

}  // namespace
}  // namespace Korvane

/*
 * Finds the way to the lobby, or to a battle to be taken up, from wherever the game stands.
 * GoAsync looks at the screen again and again, and TryWayHomeAsync makes at most one move per
 * look, so each decision rests on what is shown then.
 */
#include "app/journey/steps/home.h"

#include "app/journey/hands.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/answers.h"
#include "app/journey/steps/battle_player.h"
#include "app/journey/steps/lessons.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"

namespace Korvane {
namespace {

bool IsHomeAtRest() { return IsScene("ScLobby") && IsAtRest() && !WaitingPopup() && !IsLessonRunning(); }

Task<> TryWayHomeAsync(Answers* answers) {
  // The order matters: the first hour and lessons go before popups, and popups before leaving a
  // scene.
  if (!IsInputFree() || co_await HurryThroughFirstHourAsync()) co_return;
  // Quicker taps on a control that gathers them would never be sent.
  if (co_await FollowLessonAsync()) co_return co_await Delay(0.3, Clock::Unscaled);
  if (auto* popup = WaitingPopup()) co_return co_await answers->AnswerAsync(popup);
  if (!IsAtRest() || IsHomeAtRest() || IsScene("ScEntry") || IsScene("ScDownload")) co_return;
  // A battle is left only when its views had nothing to answer.
  if (IsScene("ScTitle"))
    co_await Hands::TapAsync(Screen::Size() * 0.5f);
  else if (!IsScene("ScBattle") || !co_await AnswerBattleViewsAsync())
    co_await answers->LeaveSceneAsync();
}

bool IsInBattle() { return IsScene("ScBattle") && (IsAtRest() || WaitingPopup()); }

Task<> GoAsync(Step step, Answers::Aim aim) {
  constexpr double glance = 0.15;  // seconds
  constexpr int calmGlances = 4;   // the day's popups come one after the other
  // A step that allows 30 seconds still gets 120; one that allows 300 keeps them.
  double end = Time::Now(Clock::Unscaled) + std::max(step.within, 120.0);
  Answers answers(aim);
  // Four looks in a row must find the lobby at rest; a popup in between sets the count back to 0.
  for (int calm = 0; calm < calmGlances; calm = IsHomeAtRest() ? calm + 1 : 0) {
    if (Time::Now(Clock::Unscaled) > end) step.Fail("no way leads home");
    if (aim == Answers::Aim::Battle && IsInBattle()) co_return;
    co_await TryWayHomeAsync(&answers);
    co_await Delay(glance, Clock::Unscaled);
  }
}

[[maybe_unused]] const bool homeSteps =
    AddSteps({{"home", &GoHomeAsync},
              {"take up the battle", [](Step step) { return GoAsync(step, Answers::Aim::Battle); }}});

}  // namespace

Task<> LogInAsync(Step step) {
  if (IsAtStart()) co_await GoHomeAsync(step);
}

Task<> GoHomeAsync(Step step) { return GoAsync(step, Answers::Aim::Home); }

}  // namespace Korvane

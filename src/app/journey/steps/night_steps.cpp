/*
 * Lets days, weeks or months pass in the game by adding to Journey::SleptSeconds, either as time
 * in the background or with the game open. One function picks the moment, HoursUntilPast turns it
 * into hours, and the Sleep and Stay templates join them into steps. A longer step spends a night
 * on screens that the lobby opens and checks how the game comes back.
 */
#include "app/journey/steps/night_steps.h"

#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/home.h"
#include "engine/core/loop.h"
#include "engine/io/device.h"
#include "framework/data/config/server_time.h"
#include "master/config_masters.h"
#include "scenes/events/event_terms.h"

namespace Korvane {
namespace {

DateTime NextDay(const Step&) { return ServerTime::ServerResetDate(); }

DateTime NextWeek(const Step&) {
  // The remainder maps 7 to 0, so both stand for the same day of the week.
  auto firstDay = static_cast<DayOfWeek>(GlobalConfigMaster::GetInt("WorldResetDay", 1) % 7);
  // The search starts at the coming reset, which counts itself if it falls on the right day, so at
  // most six days are added.
  auto reset = ServerTime::ServerResetDate();
  while (reset.DayOfWeek() != firstDay) reset = reset.AddDays(1);
  return reset;
}

DateTime NextMonth(const Step&) {
  auto reset = ServerTime::ServerResetDate();
  while (reset.Day() != 1) reset = reset.AddDays(1);
  return reset;
}

DateTime EndOfEvent(const Step& step) {
  auto type = TryParseEnum<EventType>(step.words.back());
  auto event = type ? FindEvent(*type) : nullptr;
  // An unknown name and an event that isn't running end in the same failure.
  if (!event) step.Fail("no such event is running");
  return ToDateTime(event->EndDate);
}

// A minute later no clock doubts it.
double HoursUntilPast(DateTime moment) {
  // For a moment 59 minutes ahead this gives (3540 + 60) / 3600, which is 1 hour.
  return ((moment - ServerTime::NowDateTime()).TotalSeconds() + 60) / 3600;
}

// With the game open.
Task<> StayAsync(double hours) {
  Journey::SleptSeconds += hours * 3600;
  co_await NextFrame();
}

// The moment is a template argument, so Sleep<NextDay> is a plain function that the table of steps
// can take. It is worked out only when the step runs.
template <auto When>
Task<> Sleep(Step step) {
  return BeAwayAsync(HoursUntilPast(When(step)));
}
template <auto When>
Task<> Stay(Step step) {
  return StayAsync(HoursUntilPast(When(step)));
}

// How often a scene has come, once nothing more moves for a second.
Task<int> CountArrivalsAsync(Step step) {
  int arrivals = 0, scene = SceneOnScreen()->Id();
  double busyAt = Time::Now(Clock::Unscaled);
  co_await step.WaitFor([&] {
    if (std::exchange(scene, SceneOnScreen()->Id()) != SceneOnScreen()->Id()) ++arrivals;
    // Until the first arrival the quiet second can't begin, so stillness before the scene changes
    // isn't taken for the end. If all is at rest from 12.5 on, the wait ends just after 13.5.
    if (!IsAtRest() || arrivals == 0) busyAt = Time::Now(Clock::Unscaled);
    return Time::Now(Clock::Unscaled) - busyAt > 1;
  });
  co_return arrivals;
}

Task<> SleepOverScreenAsync(Step step) {
  // Read before the night, since another screen is in front afterwards.
  auto screen = ScreenInFront()->Name();
  fmt::print("a night with {}\n", screen);
  co_await Sleep<NextDay>(step);
  int arrivals = co_await CountArrivalsAsync(step);
  if (arrivals != 1) step.Fail(fmt::format("{} was open: the lobby came {} times", screen, arrivals));
  if (!IsPopupShown("PopupAttendance14day"))
    step.Fail(fmt::format("{} was open: the day's check-in is missing", screen));
}

// Of those that a tap in the lobby opens.
Task<> SleepOverEveryScreen(Step step) {
  std::set<std::string> tapped;
  while (true) {
    co_await GoHomeAsync(step);
    auto controls = ControlsOnScreen();
    // Inserting both tests and marks: the first control whose path is new is chosen and won't be
    // chosen again. The controls are read anew each time round, as the lobby has been left in
    // between.
    auto next =
        std::ranges::find_if(controls, [&](auto* control) { return tapped.insert(PathOf(*control)).second; });
    if (next == controls.end()) break;
    co_await Hands::TapAsync(*TouchPlaceOf(**next));
    co_await SettleAsync(step);
    // A tap that opened neither a scene nor a popup isn't worth a night.
    if (!IsScene("ScLobby") || WaitingPopup()) co_await SleepOverScreenAsync(step);
  }
}

[[maybe_unused]] const bool nightSteps = AddSteps({
    {"be away NUMBER", [](Step step) { return BeAwayAsync(step.Number(2)); }},
    {"sleep until the next day", &Sleep<NextDay>},
    {"sleep until the next week", &Sleep<NextWeek>},
    {"sleep until the next month", &Sleep<NextMonth>},
    {"sleep until the end of EVENT", &Sleep<EndOfEvent>},
    {"sleep over every screen", &SleepOverEveryScreen, 30},
    {"wait until the next day", &Stay<NextDay>},
    {"wait until the next week", &Stay<NextWeek>},
    {"wait until the next month", &Stay<NextMonth>},
    {"wait until the end of EVENT", &Stay<EndOfEvent>},
});

}  // namespace

// The time is added between the two events, so whoever listens meets the old value at the pause
// and the new one at the return.
Task<> BeAwayAsync(double hours) {
  Input::CancelTouches();
  Device::Pauses().Publish(true);
  Journey::SleptSeconds += hours * 3600;
  Device::Pauses().Publish(false);
  co_await NextFrame();
}

}  // namespace Korvane

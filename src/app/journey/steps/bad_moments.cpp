/*
 * Disturbs a running game at random: the player leaves, the line is slow, late or cut, or the disk
 * is full. IntrudeAtBadMomentAsync draws a moment from one table, polls until it comes, and hands
 * over to IntrudeAsync, which draws from the other table and plays that intrusion to its end.
 * Network delay, timeout, server commands and the full disk are set back before an intrusion ends,
 * so that the journey can go on.
 */
#include "app/journey/steps/bad_moments.h"

#include <cerrno>
#include <cstring>

#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/night_steps.h"
#include "app/journey/steps/sandbox_commands.h"
#include "battle/room/battle_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/io/device.h"
#include "engine/io/full_disk.h"
#include "engine/io/http_lockstep.h"
#include "framework/data/config/config.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/scene/scene_manager.h"

namespace Korvane {
namespace {

bool IsTagging() {
  auto battle = BattleManager::Instance();
  return battle && battle->IsPlayingTagSkillAnimation;
}

bool IsResultComing() {
  auto battle = BattleManager::Instance();
  return battle && battle->Stage && battle->Stage->IsComplete();
}

// Whatever the player has asked the server for, such as a purchase.
bool IsCalling() { return IsHttpBusy() && InputBlockController::IsBlocking(); }

// Mostly for a few seconds.
Task<> WhileItLastsAsync() {
  // For whole numbers Range leaves out its upper end, as AnyOf needs for its index: 1, 2 and 3
  // give up to 6 seconds, and 0 up to 25.
  float longest = Random::Range(0, 4) > 0 ? 6.0f : 25.0f;
  co_await Delay(Random::Range(0.2f, longest), Clock::Unscaled);
}

Task<> LeaveForABlinkAsync(Step) {
  Device::Pauses().Publish(true);
  co_await Frames(Random::Range(0, 4));
  Device::Pauses().Publish(false);
}

Task<> LeaveForTheNightAsync(Step) { return BeAwayAsync(Random::Range(0, 2) == 0 ? 1.1 : 24); }

Task<> SlowTheLineDownAsync(Step) {
  SetHttpDelay(Random::Range(0.3f, 8.0f));
  co_await Delay(Random::Range(0.2f, 6.0f), Clock::Unscaled);  // a chain of calls would else block for long
  SetHttpDelay(0);
}

// The game gives up sooner than usual, so that the player isn't kept for long.
Task<> OutlastPatienceAsync(Step step) {
  constexpr int patience = 4;  // seconds
  // Comes before the timeout is touched, so a failure of this command leaves it as it was.
  co_await CommandServerAsync(step, {"Late", "true"});
  auto& timeout = Config::Instance()->Network.Timeout;
  int usual = std::exchange(timeout, patience);
  // Five seconds of delay against a timeout of four.
  SetHttpDelay(patience + 1);
  co_await Delay(Random::Range(0.2f, 3.0f), Clock::Unscaled);
  // Delay and timeout are both set back before the last command, which would otherwise be sent
  // under them.
  SetHttpDelay(0);
  timeout = usual;
  co_await CommandServerAsync(step, {"Late", "false"});
}

Task<> CutTheLineAsync(Step step) {
  co_await CommandServerAsync(step, {"Silent", "true"});
  co_await WhileItLastsAsync();
  co_await CommandServerAsync(step, {"Silent", "false"});
}

Task<> FillTheDiskAsync(Step step) {
  // Allowed first, as a write may fail from the next line on; the text is the system's own for
  // ENOSPC.
  step.journey->Allow(std::strerror(ENOSPC), true);
  SetDiskFull(true);
  co_await WhileItLastsAsync();
  SetDiskFull(false);
}

struct Moment {
  const char* name;
  bool (*isNow)();
};
constexpr Moment moments[] = {{"a move", &SceneManager::IsLoading},
                              {"a tag", &IsTagging},
                              {"a result", &IsResultComing},
                              {"a call", &IsCalling}};

struct Intrusion {
  const char* name;
  Task<> (*happen)(Step);
};
constexpr Intrusion intrusions[] = {
    {"he leaves for a blink", &LeaveForABlinkAsync}, {"he leaves for long", &LeaveForTheNightAsync},
    {"the line is slow", &SlowTheLineDownAsync},     {"replies come too late", &OutlastPatienceAsync},
    {"the line is cut", &CutTheLineAsync},           {"the disk is full", &FillTheDiskAsync}};

template <class T, size_t count>
const T& AnyOf(const T (&all)[count]) {
  return all[Random::Range(0, static_cast<int>(count))];
}

}  // namespace

Task<> IntrudeAtBadMomentAsync(Step step) {
  constexpr double patience = 20;  // seconds
  auto& moment = AnyOf(moments);
  double end = Time::Now(Clock::Unscaled) + patience;
  co_await Until([&] { return moment.isNow() || Time::Now(Clock::Unscaled) > end; });
  // The wait may also have ended by the clock.
  if (!moment.isNow()) co_return;
  // Up to 19 frames later, so that the intrusion hits different points of the moment, or comes
  // just after it.
  co_await Frames(Random::Range(0, 20));
  // Without a line break, as IntrudeAsync completes the line: "in a tag: the line is cut".
  fmt::print("in {}: ", moment.name);
  co_await IntrudeAsync(step);
}

Task<> IntrudeAsync(Step step) {
  auto& intrusion = AnyOf(intrusions);
  fmt::print("{}\n", intrusion.name);
  co_await intrusion.happen(step);
}

}  // namespace Korvane

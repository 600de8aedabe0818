#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/home.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/draw/screen.h"
#include "engine/io/device.h"

namespace Korvane {
namespace {

glm::vec2 AnyPlace() { return Screen::Size() * glm::vec2{Random::Value(), Random::Value()}; }
glm::vec2 AnyWay(float most) { return {Random::Range(-most, most), Random::Range(-most, most)}; }

glm::vec2 AnyControl() {
  auto controls = ControlsOnScreen();
  if (controls.empty()) return AnyPlace();
  return *TouchPlaceOf(*controls[static_cast<size_t>(Random::Range(0, static_cast<int>(controls.size())))]);
}

Task<> LeaveAndReturnAsync() {
  Device::Pauses().Publish(true);
  co_await NextFrame();
  Device::Pauses().Publish(false);
}

struct Whim {
  int share;  // per cent
  Task<> (*act)();
};
constexpr Whim whims[] = {
    {56, [] { return Hands::TapAsync(AnyControl()); }},
    {10, [] { return Hands::DoubleTapAsync(AnyControl()); }},
    {2, [] { return Hands::HoldAsync(AnyControl(), 0.8); }},
    {8, [] { return Hands::TapAsync(AnyPlace()); }},
    {8, [] { return Hands::DragAsync(AnyPlace(), AnyWay(700)); }},
    {10, &Hands::PressBackAsync},
    {4, [] { return Hands::SteerAsync(AnyWay(250), Random::Range(0.1f, 1.0f)); }},
    {2, &LeaveAndReturnAsync},
};

const Whim& AnyWhim() {
  int lot = Random::Range(0, 100);
  return *std::ranges::find_if(whims, [&](auto& whim) { return (lot -= whim.share) < 0; });
}

Task<> Wander(Step step) {
  constexpr double longestBlock = 30;  // seconds
  step.journey->isQuitIgnored = true;
  double freeAt = Time::Now(Clock::Unscaled);
  ScopedSubscription watching = EveryFrame().Subscribe([&] {
    if (IsInputFree()) freeAt = Time::Now(Clock::Unscaled);
  });
  auto isStuck = [&] { return Time::Now(Clock::Unscaled) - freeAt > longestBlock; };
  for (int i = 0; i < step.Integer(1); ++i) {
    co_await AnyWhim().act();
    // One in three comes at once, whatever is under way.
    if (Random::Range(0, 3) > 0) {
      co_await Frames(Random::Range(1, 12));
      co_await Until([&] { return IsInputFree() || isStuck(); });
    }
    if (isStuck())
      step.Fail(fmt::format("input is blocked for {} seconds after action {}", longestBlock, i + 1));
  }
  co_await GoHomeAsync(step);
  step.journey->isQuitIgnored = false;
}

[[maybe_unused]] const bool wanderStep = AddSteps({{"wander NUMBER", &Wander}});

}  // namespace
}  // namespace Korvane

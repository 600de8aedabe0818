/*
 * Times frames between two steps of a journey and prints a summary. "time frames" makes a
 * FrameTimes that notes the time and texture memory at each late frame; "tell frames" prints its
 * figures and throws it away, so another timing needs a new start.
 */
#include <fmt/ranges.h>

#include <chrono>

#include "app/journey/step.h"
#include "engine/core/loop.h"
#include "engine/draw/texture_memory.h"

namespace Korvane {
namespace {

// How long a player has waited for each frame, by the clock on the wall.
class FrameTimes {
 public:
  void Note() {
    auto now = std::chrono::steady_clock::now();
    // The exchange stores the new time and yields the old one; the first entry counts from the
    // object's making.
    _milliseconds.push_back(
        std::chrono::duration<double, std::milli>(now - std::exchange(_last, now)).count());
    _mostMemory = std::max(_mostMemory, TextureBytesInUse());
  }

  std::string Describe() {
    // Longest first, which loses the order of the frames.
    std::ranges::sort(_milliseconds, std::greater());
    auto above = [&](double limit) {
      return std::ranges::count_if(_milliseconds, [&](double time) { return time > limit; });
    };
    // Fewer than five frames, or none, are fine.
    auto longest = std::span(_milliseconds).first(std::min<size_t>(5, _milliseconds.size()));
    return fmt::format("longest frames {:.0f} ms; of {} {} above 50 ms, {} above 100 ms; pictures {} MB",
                       fmt::join(longest, ", "), _milliseconds.size(), above(50), above(100),
                       _mostMemory >> 20);
  }

 private:
  std::chrono::steady_clock::time_point _last = std::chrono::steady_clock::now();
  std::vector<double> _milliseconds;
  int64_t _mostMemory = 0;
  // Last, so that the fields Note uses exist before it can run.
  ScopedSubscription _frames = EveryLateFrame().Subscribe([this] { Note(); });
};
std::unique_ptr<FrameTimes> frameTimes;

void TellFrames(const Step& step) {
  if (!frameTimes) step.Fail("no frames are timed");
  fmt::print("{}: {}\n", step.Word(2), std::exchange(frameTimes, nullptr)->Describe());
}

[[maybe_unused]] const bool frameSteps = AddSteps({
    {"time frames", AtOnce([](const Step&) { frameTimes = std::make_unique<FrameTimes>(); })},
    {"tell frames NAME", AtOnce(&TellFrames)},
});

}  // namespace
}  // namespace Korvane

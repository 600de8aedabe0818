#pragma once

#include "engine/core/loop.h"

namespace engine {

// As long as Delay, but it throws Cancelled when the waiting object is destroyed, as Until does.
inline auto DelayWhileAlive(double seconds, Clock clock = Clock::Scaled) {
  int64_t due = Time::NowNanoseconds(clock) + static_cast<int64_t>(seconds * 1000) * 1'000'000;
  return Until([due, clock] { return Time::NowNanoseconds(clock) >= due; });
}

}  // namespace engine

#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/anim/ease.h"

namespace engine {

struct CurveKey {
  float Time = 0;
  float Value = 0;
  engine::Ease Ease = engine::Ease::Linear;  // of the way to here
};

// A value that changes over time, given at some moments in between which it moves. Files write it as
//
//   "0 0, 0.4 1.2 OutQuad, 1 1"
//
// with time, value and ease of each key. Before the first moment it is the first value, after the last one
// the last. Two keys at one time jump. A single number stays as it is.
struct Curve {
  std::vector<CurveKey> Keys;  // in order of time

  static Curve Linear(float startTime, float startValue, float endTime, float endValue) {
    return {{{startTime, startValue}, {endTime, endValue}}};
  }

  // 0 for one without keys.
  float At(float time) const;
  // The value of the last key passed.
  float StepAt(float time) const;
  float EndTime() const { return Keys.empty() ? 0 : Keys.back().Time; }

  static bool Parse(std::string_view text, Curve& curve);
  std::string Format() const;
};

}  // namespace engine

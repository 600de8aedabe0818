#pragma once

#include <vector>

#include "engine/anim/ease.h"
#include "engine/reflect/type.h"

namespace engine {

struct CurveKey {
  FIELDS((float, Time), (float, Value),
         (engine::Ease, Ease, engine::Ease::Linear))  // the ease of the way to here
};

// A value that changes over time, given at some moments in between which it moves:
//
//   [{"Time": 0, "Value": 0}, {"Time": 0.4, "Value": 1.2, "Ease": "OutQuad"}, {"Time": 1, "Value": 1}]
//
// Before the first moment it is the first value, after the last one the last. Two keys at one time jump.
struct Curve {
  FIELDS((std::vector<CurveKey>, Keys))  // in order of time

  static Curve Linear(float startTime, float startValue, float endTime, float endValue) {
    return {{{startTime, startValue}, {endTime, endValue}}};
  }
  // Starts and arrives slowly.
  static Curve Smooth(float startTime, float startValue, float endTime, float endValue) {
    return {{{startTime, startValue}, {endTime, endValue, Ease::InOutQuad}}};
  }

  // 0 for one without keys.
  float At(float time) const;
  float EndTime() const { return Keys.empty() ? 0 : Keys.back().Time; }
};

}  // namespace engine

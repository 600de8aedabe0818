#pragma once

#include "framework/data/util/mathf_ext.h"

namespace Korvane {

// The straight or bent line (`pow`) from `min` at the start level to `max` at the last one. It goes on beyond
// both. Without any levels between them it is `min`.
inline float GetLevelDesignFloat(int startLevel, int level, int levelMax, float min, float max, float pow = 1,
                                 float rate = 1) {
  if (levelMax == 0 || levelMax == startLevel) return min;
  float t = static_cast<float>(level - startLevel) / static_cast<float>(levelMax - startLevel);
  return ((max - min) * (pow == 1 ? t : std::pow(t, pow)) + min) * rate;
}

// GetLevelDesignFloat, rounded to the nearest whole number.
inline int GetLevelDesign(int startLevel, int level, int levelMax, float min, float max, float pow = 1,
                          float rate = 1) {
  return MathfExt::RoundUpToInt(GetLevelDesignFloat(startLevel, level, levelMax, min, max, pow, rate));
}

}  // namespace Korvane

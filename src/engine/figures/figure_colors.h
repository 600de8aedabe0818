#pragma once

#include "engine/core/color.h"

namespace engine {

inline constexpr Color figureWhite{1, 1, 1}, figureDark{0.16f, 0.13f, 0.2f}, figureGold{1, 0.78f, 0.28f};

// The colour in a share of its light, 0 to 1.
inline Color Dim(Color color, float light) {
  return {color.r * light, color.g * light, color.b * light, color.a};
}

}  // namespace engine

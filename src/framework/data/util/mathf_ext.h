#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

#include "framework/framework.h"

namespace Tarsel {

// The game's three ways from a computed value to a whole number. They differ, and each result is the server's
// too, so take the one that the rule in question names. Values out of range give the nearest int.
struct MathfExt {
  // To the nearest, halves away from zero: 2.5 → 3, -2.5 → -3.
  static int RoundUpToInt(float value) { return Fit(std::round(static_cast<double>(value))); }
  // To the nearest, halves to the even neighbour: 2.5 → 2, 3.5 → 4.
  static int RoundToEvenInt(float value) { return Fit(std::nearbyint(static_cast<double>(value))); }
  // Towards zero: 2.9 → 2, -2.9 → -2.
  static int TruncateToInt(double value) { return Fit(value); }

 private:
  static int Fit(double whole) {
    if (!(whole > std::numeric_limits<int>::min()))
      return std::isnan(whole) ? 0 : std::numeric_limits<int>::min();
    return whole < std::numeric_limits<int>::max() ? static_cast<int>(whole)
                                                   : std::numeric_limits<int>::max();
  }
};

}  // namespace Tarsel

#pragma once

#include <vector>

#include "framework/framework.h"

namespace Tarsel {

struct MathUtility {
  // Wraps around into 0 … length - 1: (-1, 5) → 4. A negative length gives length + 1 … 0; 0 changes nothing.
  static int Repeat(int t, int length);
  // 907 → 9, 0, 7; nothing for 0. Throws for negative numbers.
  static std::vector<int> SplitDigits(int n);
};

}  // namespace Tarsel

/*
 * Integer helpers that wrap a number into a range and split one into decimal digits.
 */
#include "framework/data/util/math_utility.h"

#include <stdexcept>

namespace Tarsel {

int MathUtility::Repeat(int t, int length) {
  if (length == 0) return t;
  auto wide = static_cast<int64_t>(length);
  // The second remainder is for values that were not negative: 7 in 5 goes 2, 7, 2, while -7 goes
  // -2, 3, 3.
  return static_cast<int>((t % wide + wide) % wide);
}

std::vector<int> MathUtility::SplitDigits(int n) {
  if (n < 0) throw std::invalid_argument(fmt::format("no digits of {}", n));
  std::vector<int> digits;
  for (; n != 0; n /= 10) digits.push_back(n % 10);
  std::reverse(digits.begin(), digits.end());
  return digits;
}

}  // namespace Tarsel

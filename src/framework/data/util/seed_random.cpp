/*
 * Produces repeatable random numbers from a table of 55 values. Reset fills and mixes the table
 * from a seed; each Next subtracts two entries, stores the result back and returns it. Both Range
 * methods draw on Next, so every call moves the shared sequence on, and the order of calls decides
 * the numbers.
 */
#include "framework/data/util/seed_random.h"

#include <stdexcept>

#include "framework/data/util/date_time.h"

namespace Tarsel {
namespace {

constexpr int Most = std::numeric_limits<int>::max();

// Unsigned arithmetic wraps around where signed overflow would be undefined.
int Subtract(int a, int b) { return static_cast<int>(static_cast<unsigned>(a) - static_cast<unsigned>(b)); }
int Positive(int value) { return value < 0 ? value + Most : value; }

}  // namespace

void SeedRandom::Reset(int seed) {
  // The absolute value of the smallest int doesn't fit in an int.
  int last = Subtract(161803398, seed == std::numeric_limits<int>::min() ? Most : std::abs(seed));
  _values[0] = 0;
  _values[55] = last;
  int value = 1;
  for (int i = 1; i < 55; ++i) {
    // 21 and 55 share no factor, so the steps 21, 42, 8 and so on reach each slot from 1 to 54
    // once.
    auto& slot = _values[static_cast<size_t>(21 * i % 55)];
    slot = value;
    value = Positive(Subtract(last, value));
    last = slot;
  }
  for (int round = 0; round < 4; ++round)
    for (size_t i = 1; i < 56; ++i) _values[i] = Positive(Subtract(_values[i], _values[1 + (i + 30) % 55]));
  _next = 0;
  _nextBack = 21;
}

void SeedRandom::ResetByTime() { Reset(static_cast<int>(static_cast<uint32_t>(DateTime::LocalNow().Ticks))); }

int SeedRandom::Next() {
  if (++_next == 56) _next = 1;
  if (++_nextBack == 56) _nextBack = 1;
  auto& slot = _values[static_cast<size_t>(_next)];
  int value = Subtract(slot, _values[static_cast<size_t>(_nextBack)]);
  // Staying below the largest int keeps Sample below 1, and so Range(int, int) below its max.
  return slot = value == Most ? Most - 1 : Positive(value);
}

int SeedRandom::Range(int min, int max) {
  if (min > max) throw std::out_of_range(fmt::format("no number from {} to {}", min, max));
  auto range = static_cast<int64_t>(max) - min;
  if (range <= Most) return static_cast<int>(Sample() * static_cast<double>(range)) + min;
  // One number doesn't reach that far; a second one gives the sign.
  double value = Next();
  if (Next() % 2 == 0) value = -value;
  // Shifts -2147483646 … 2147483646 to 0 … 4294967292, which the division brings into 0 up to, but
  // not including, 1.
  value = (value + 2147483646.0) / 4294967293.0;
  return static_cast<int>(static_cast<int64_t>(value * static_cast<double>(range)) + min);
}

float SeedRandom::Range(float min, float max) {
  double from = min, to = max;
  return static_cast<float>((to - from) * Sample() + from);
}

}  // namespace Tarsel

#pragma once

#include <array>
#include <cstdint>

#include "framework/framework.h"

namespace Tarsel {

class IRandom {
 public:
  virtual ~IRandom() = default;
  virtual void Reset(int seed) = 0;
  // From min up to, but not including, max.
  virtual int Range(int min, int max) = 0;
  virtual float Range(float min, float max) = 0;
};

// Knuth's subtractive generator: the same seed gives the same numbers on every device and on the server.
class SeedRandom final : public IRandom {
 public:
  SeedRandom() { ResetByTime(); }
  explicit SeedRandom(int seed) { Reset(seed); }

  void Reset(int seed) override;
  void ResetByTime();
  int Range(int min, int max) override;
  float Range(float min, float max) override;

 private:
  int Next();
  double Sample() { return Next() * (1.0 / 2147483647); }

  std::array<int, 56> _values;
  int _next, _nextBack;
};

}  // namespace Tarsel

#pragma once

#include "engine/core/random.h"
#include "framework/data/util/seed_random.h"

namespace Korvane {

// Everything that a run draws comes from the shared dice, directly or through such seeds: seed those, and the
// whole run repeats.
inline int NewSeed() { return Random::Range(1, std::numeric_limits<int>::max()); }

// The seed 0 stands for other draws each time.
inline std::shared_ptr<IRandom> DiceOf(int seed) {
  return std::make_shared<SeedRandom>(seed != 0 ? seed : NewSeed());
}

}  // namespace Korvane

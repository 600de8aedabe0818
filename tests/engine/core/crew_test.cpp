/*
 * Gives crews of different sizes, even one of 0, rounds of changing length and counts that each
 * part ran exactly once when Do returns.
 */
#include "engine/core/crew.h"

#include <gmock/gmock.h>

namespace engine {
namespace {

TEST(Crew, DoesEachPartOnceBeforeItReturns) {
  for (int size : {0, 1, 3}) {
    Crew crew(size);
    for (int parts : {0, 1, 2, 50, 3}) {
      std::vector<int> done(static_cast<size_t>(parts));
      // Each part has its own slot, so counting needs no lock.
      crew.Do(parts, [&](int part) { ++done[static_cast<size_t>(part)]; });
      EXPECT_THAT(done, testing::Each(1)) << size << " threads, " << parts << " parts";
    }
  }
}

}  // namespace
}  // namespace engine

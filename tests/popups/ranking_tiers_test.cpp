/*
 * Checks which of three reward tiers a standing gets, once as promised during a season and once as
 * paid by its result.
 */
#include "popups/rankings/ranking_tiers.h"

#include "engine_test.h"
#include "support/master_rows.h"

namespace Korvane {
namespace {

class RankingTiersTest : public EngineTest {
 protected:
  RankingTiersTest() {
    for (auto [id, kind, value] : {std::tuple(1, "Rank", 3), {2, "Percent", 10}, {3, "Percent", 101}})
      _rows.Add<DurirudeRankingRewardMaster>(
          {.Id = id, .RankingType = "Record", .RankingRewardType = kind, .RankingValue = value});
  }
  static int IdOf(const RankingTier& tier) { return tier ? tier->Id : 0; }

  MasterRows _rows;
};

TEST_F(RankingTiersTest, ARunningSeasonPromisesNoMoreThanItWillPay) {
  struct Case {
    int64_t share, rank;
    int promised, paid;
  };
  // At a share of exactly 10, tier 3 is promised but tier 2 is paid, so the surprise can only be a
  // good one. Rank 3 gets tier 1 in spite of its share of 50.
  for (auto& [share, rank, promised, paid] :
       {Case{0, 0, 0, 0}, {50, 3, 1, 1}, {9, 4, 2, 2}, {10, 4, 3, 2}, {100, 4, 3, 3}}) {
    UserDurirudeRankMyInfo standing{E_RankingType::Record, share, rank};
    EXPECT_EQ(IdOf(TierOf(standing)), promised) << share << " %";
    EXPECT_EQ(IdOf(TierOfResult(standing)), paid) << share << " %";
  }
}

}  // namespace
}  // namespace Korvane

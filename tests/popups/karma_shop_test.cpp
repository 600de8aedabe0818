/*
 * Checks what the next change of the shop's goods costs, by a table with a row for it, a gap, an
 * end already passed or no rows.
 */
#include <gtest/gtest.h>

#include "data/config/global_config.h"
#include "popups/shop/popup_karma_shop.h"

namespace Korvane {
namespace {

TEST(KarmaShopTest, EachChangeOfGoodsHasItsPrice) {
  struct Case {
    const char* what;
    std::vector<RefreshCost> costs;
    int changesLeft, price;
  };
  // Of 5 changes 4 are left, so the second is next; row 2 is missing and row 1 gives 10.
  const Case cases[] = {
      {"the first", {{1, 10}, {2, 20}, {3, 30}}, 5, 10},
      {"beyond the table", {{1, 10}, {2, 20}, {3, 30}}, 1, 30},
      {"in a gap of the table", {{1, 10}, {3, 30}}, 4, 10},
      {"without a table", {}, 5, 50},
  };
  for (auto& c : cases)
    EXPECT_EQ(
        PopupKarmaShop::RefreshPrice({.PaidRefreshLimitCount = 5, .RefreshCost = c.costs}, c.changesLeft),
        c.price)
        << c.what;
}

}  // namespace
}  // namespace Korvane

#include "battle/popups/next_run.h"

#include <gtest/gtest.h>

#include "support/master_rows.h"

namespace Korvane {
namespace {

TEST(NextGroupOfWorlds, IsOfTheSameKind) {
  MasterRows rows;
  rows.Add<WorldMaster>({.World = 1, .GroupId = 1, .Index = 3, .WorldType = "Gloomrift"});
  rows.Add<WorldMaster>({.World = 2, .GroupId = 2, .Index = 1, .WorldType = "Durirude"});
  rows.Add<WorldMaster>({.World = 3, .GroupId = 2, .Index = 1, .WorldType = "Gloomrift"});
  EXPECT_EQ(NextRun::NextGroup(*WorldMaster::Get(1))->World, 3);
}

}  // namespace
}  // namespace Korvane

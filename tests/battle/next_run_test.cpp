/*
 * Checks which world NextRun proposes after the current one, and what it answers when practice
 * might be offered. Each test fills its own tables through MasterRows and asks at once, with no
 * battle and no loop.
 */
#include "battle/popups/next_run.h"

#include <gtest/gtest.h>

#include "support/master_rows.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {
namespace {

TEST(NextGroupOfWorlds, IsOfTheSameKind) {
  MasterRows rows;
  rows.Add<WorldMaster>({.World = 1, .GroupId = 1, .Index = 3, .WorldType = "Gloomrift"});
  // Same group and index as world 3 but of another kind, so the group number alone would not tell
  // them apart.
  rows.Add<WorldMaster>({.World = 2, .GroupId = 2, .Index = 1, .WorldType = "Durirude"});
  rows.Add<WorldMaster>({.World = 3, .GroupId = 2, .Index = 1, .WorldType = "Gloomrift"});
  EXPECT_EQ(NextRun::NextGroup(*WorldMaster::Get(1))->World, 3);
}

TEST(NextGroupOfWorlds, IsTheOneThatTheLastLevelOpens) {
  MasterRows rows;
  rows.Add<WorldMaster>({.World = 1, .GroupId = 1, .Index = 1, .WorldType = "Gloomrift"});
  // World 9 follows world 1 although group 2 lies nearer, because its OpenWorldId names 1. The
  // chain then runs 1, 9, 2 and ends there.
  rows.Add<WorldMaster>({.World = 9, .GroupId = 3, .Index = 1, .WorldType = "Gloomrift", .OpenWorldId = 1});
  rows.Add<WorldMaster>({.World = 2, .GroupId = 2, .Index = 1, .WorldType = "Gloomrift", .OpenWorldId = 9});
  EXPECT_EQ(NextRun::NextGroup(*WorldMaster::Get(1))->World, 9);
  EXPECT_EQ(NextRun::NextGroup(*WorldMaster::Get(9))->World, 2);
  EXPECT_FALSE(NextRun::NextGroup(*WorldMaster::Get(2)));
}

TEST(PracticeOffer, ComesOnlyForAWorldThatWasCleared) {
  MasterRows rows;
  rows.Add<WorldMaster>({.World = 5, .WorldType = "Gloomrift"});
  GameDataManager::Instance().LastClearGloomriftWorldId = 9;  // of Hard
  auto answer = NextRun::OfferPracticeAsync(WorldMaster::Get(5));
  // The manager outlives the test, so it is reset before the first check that could return early.
  GameDataManager::Instance() = {};
  ASSERT_TRUE(answer.Done());
  EXPECT_EQ(answer.Get(), NextRun::Answer::Run);
}

}  // namespace
}  // namespace Korvane

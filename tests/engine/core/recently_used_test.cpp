/*
 * Watches through weak pointers which things a limit of 10 bytes keeps alive.
 */
#include "engine/core/recently_used.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(RecentlyUsedTest, WhatWasUsedLastStaysWithinTheLimit) {
  RecentlyUsed kept(10);
  std::vector<std::weak_ptr<int>> things;
  auto add = [&](size_t bytes) {
    auto thing = std::make_shared<int>();
    things.push_back(thing);
    kept.Use(thing, bytes);
  };
  auto alive = [&] {
    std::string marks;
    for (auto& thing : things) marks += thing.expired() ? '-' : '+';
    return marks;
  };
  for (size_t bytes : {4, 3, 3}) add(bytes);
  // Now the second thing is the oldest, so it is the one to go when 1 more byte makes 11.
  kept.Use(things[0].lock(), 4);
  EXPECT_EQ(alive(), "+++");
  add(1);
  EXPECT_EQ(alive(), "+-++");
  add(11);
  EXPECT_EQ(alive(), "+-++-") << "too large itself, it pushes nothing out";
  // 4 + 1 + 6 = 11 is over the limit again, and the first thing is now the oldest.
  kept.Use(things[2].lock(), 6);
  EXPECT_EQ(alive(), "--++-") << "it has grown";
  kept.SetLimit(0);
  EXPECT_EQ(alive(), "-----");
}

}  // namespace
}  // namespace engine

/*
 * Checks that waiting for a name lasts until its last lock is disposed, and yields false at once
 * if nothing holds it.
 */
#include "framework/data/util/sync_object.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"

namespace Tarsel {
namespace {

TEST(SyncObject, ANameIsFreeWhenTheLastLockHasGone) {
  SyncObject sync;
  EXPECT_FALSE(sync.WaitUnlock("a").Get());
  auto first = sync.Lock("a"), second = sync.Lock("a");
  auto wait = sync.WaitUnlock("a");
  first.Dispose();
  // A repeated Dispose must not count, or the name would come free while second still holds it.
  first.Dispose();
  Loop::Frame();
  EXPECT_FALSE(wait.Done());
  second.Dispose();
  Loop::Frame();
  ASSERT_TRUE(wait.Done());
  EXPECT_TRUE(wait.Get());
}

}  // namespace
}  // namespace Tarsel

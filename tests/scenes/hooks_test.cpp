/*
 * Fails as long as HookBase::Unset still returns an entry, and prints those left.
 */
#include <gmock/gmock.h>

#include "framework/hook.h"

TEST(HooksTest, AllAreSet) { EXPECT_THAT(Tarsel::HookBase::Unset(), testing::IsEmpty()); }

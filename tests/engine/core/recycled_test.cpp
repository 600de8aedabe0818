/*
 * Checks that freed blocks are handed out again and that live blocks of many sizes stay apart.
 */
#include "engine/core/recycled.h"

#include <gmock/gmock.h>

#if __has_feature(address_sanitizer)
#include <sanitizer/asan_interface.h>
#endif

namespace engine {
namespace {

TEST(Recycled, MemoryIsUsedAgainUnlessTheSanitizerWatchesIt) {
  auto* first = Recycled::operator new(40);
  Recycled::operator delete(first, 40);
#if __has_feature(address_sanitizer)
  // Under the sanitizer a freed block has to stay poisoned, so that late use of it is caught.
  EXPECT_TRUE(__asan_address_is_poisoned(first));
#else
  auto* second = Recycled::operator new(40);
  EXPECT_EQ(second, first);
  Recycled::operator delete(second, 40);
#endif
}

TEST(Recycled, BlocksOfAllSizesDontOverlap) {
  std::vector<RecycledVector<uint8_t>> blocks;
  // Each block is filled with the low byte of its size and checked only after the last one is
  // filled, so a later block that overlaps it would show.
  for (size_t size = 1; size < 2200; ++size) blocks.emplace_back(size, static_cast<uint8_t>(size));
  for (auto& block : blocks)
    ASSERT_EQ(std::ranges::count(block, static_cast<uint8_t>(block.size())), std::ssize(block));
}

}  // namespace
}  // namespace engine

#include "engine/core/recycled.h"

namespace engine {
namespace {

constexpr size_t sizeStep = 16;  // bytes
#if __has_feature(address_sanitizer)
constexpr bool recycles = false;
#else
constexpr bool recycles = true;
#endif

struct SpareBlock {
  SpareBlock* next;
};
// By their size in steps. Larger blocks are not kept.
constinit thread_local std::array<SpareBlock*, 128> spareBlocks{};

size_t StepsOf(size_t size) { return (std::max<size_t>(size, 1) + sizeStep - 1) / sizeStep; }
bool IsKeptSize(size_t steps) { return recycles && steps < spareBlocks.size(); }

// Several side by side, so that what is made together is also read together.
SpareBlock* NewBlocks(size_t size) {
  constexpr size_t slabSize = 16384;  // bytes
  auto* slab = static_cast<std::byte*>(::operator new(slabSize));
  SpareBlock* first = nullptr;
  for (size_t i = slabSize / size; i-- > 0;) first = new (slab + i * size) SpareBlock{first};
  return first;
}

}  // namespace

void* Recycled::operator new(size_t size) {
  auto steps = StepsOf(size);
  if (!IsKeptSize(steps)) return ::operator new(size);
  auto*& spare = spareBlocks[steps];
  if (!spare) spare = NewBlocks(steps * sizeStep);
  return std::exchange(spare, spare->next);
}

void Recycled::operator delete(void* memory, size_t size) noexcept {
  auto steps = StepsOf(size);
  if (!IsKeptSize(steps)) return ::operator delete(memory);
  spareBlocks[steps] = new (memory) SpareBlock{spareBlocks[steps]};
}

}  // namespace engine

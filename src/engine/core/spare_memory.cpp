#include "engine/core/spare_memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <thread>

#include "engine/core/loop.h"

namespace engine {
namespace {

constexpr int megabyte = 1 << 20;

uintptr_t HeapEnd() { return reinterpret_cast<uintptr_t>(sbrk(0)) & ~uintptr_t{megabyte - 1}; }

// What the pages hold stays as it is. Piece by piece, as the heap can't grow meanwhile.
void FetchPages(uintptr_t from, uintptr_t to) {
  for (; from < to; from += megabyte) madvise(reinterpret_cast<void*>(from), megabyte, MADV_POPULATE_WRITE);
}

}  // namespace

void KeepSpareMemory() {
  constexpr int step = 32 * megabyte;
  mallopt(M_TOP_PAD, step);
  mallopt(M_TRIM_THRESHOLD, 2 * step);
  mallopt(M_MMAP_THRESHOLD, 4 * megabyte);  // larger blocks have pages of their own
  // Else each of the threads that decode pictures, films and sounds at the same time would get a heap of its
  // own, which keeps what it has ever held.
  mallopt(M_ARENA_MAX, 2);
  Loop::AddStation(Phase::Destruction, [known = HeapEnd()]() mutable {
    auto from = std::exchange(known, HeapEnd());
    if (known > from) std::thread(FetchPages, from, known).detach();
  });
}

}  // namespace engine

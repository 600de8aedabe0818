#pragma once

#include <sanitizer/allocator_interface.h>

namespace engine {

// Counts what is allocated while it exists. Without the sanitizer it counts nothing.
class Allocations {
 public:
  static constexpr bool AreCounted = __has_feature(address_sanitizer);

  Allocations() {
#if __has_feature(address_sanitizer)
    static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t) { ++_count; }, [](const volatile void*) {});
    (void)installed;
#endif
  }
  int Count() const { return _count - _start; }

 private:
  inline static int _count = 0;
  int _start = _count;
};

}  // namespace engine

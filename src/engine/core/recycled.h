#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace engine {

// Base of small things that come and go by the hundred: coroutines, subscriptions, callbacks, objects. The
// memory of one that has gone is kept for the next of its size. Not so under AddressSanitizer, which must see
// each of them end.
struct Recycled {
  static void* operator new(size_t size);
  static void operator delete(void* memory, size_t size) noexcept;
};

// The same for containers and shared objects.
template <class T>
struct Recycler {
  using value_type = T;

  Recycler() = default;
  template <class Other>
  Recycler(const Recycler<Other>&) {}

  T* allocate(size_t count) { return static_cast<T*>(Recycled::operator new(count * sizeof(T))); }
  void deallocate(T* memory, size_t count) noexcept { Recycled::operator delete(memory, count * sizeof(T)); }
  friend bool operator==(Recycler, Recycler) { return true; }
};

template <class T>
using RecycledVector = std::vector<T, Recycler<T>>;

template <class T, class... Args>
std::shared_ptr<T> MakeRecycled(Args&&... args) {
  return std::allocate_shared<T>(Recycler<T>(), std::forward<Args>(args)...);
}

}  // namespace engine

#pragma once

#include <memory>
#include <string_view>

#include "engine/core/living.h"

namespace engine {

// A std::shared_ptr to what the game's content may lack: what a table's row names, an asset, a thing made of them.
// Using a null one throws MissingObject, which ends only the running task or handler.
template <class T>
class Shared : public std::shared_ptr<T> {
 public:
  using std::shared_ptr<T>::shared_ptr;
  Shared(std::shared_ptr<T> other) : std::shared_ptr<T>(std::move(other)) {}

  T& operator*() const {
    if (!*this) detail::ThrowMissing(PlainNameOf<std::remove_const_t<T>>());
    return *this->get();
  }
  T* operator->() const { return &**this; }
};

}  // namespace engine

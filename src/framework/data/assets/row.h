#pragma once

#include <memory>

#include "engine/core/errors.h"
#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Tarsel {

// A shared, read-only row of a master table, or null. It stays valid when its table is dropped. Using a null
// one throws MissingObject, which ends only the task that did.
template <class T>
class Row : public std::shared_ptr<const T> {
 public:
  using std::shared_ptr<const T>::shared_ptr;

  const T& operator*() const {
    if (!*this) ThrowMissing();
    return *this->get();
  }
  const T* operator->() const { return &**this; }

 private:
  // Apart, so that the compiler puts the rest in place.
  [[noreturn, gnu::cold]] static void ThrowMissing() {
    throw MissingObject(fmt::format("no row of {}", PlainNameOf<T>()));
  }
};

}  // namespace Tarsel

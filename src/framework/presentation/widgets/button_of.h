#pragma once

#include "engine/ui/button.h"
#include "framework/framework.h"

namespace Tarsel {

// The plain button of a button, of a widget with a Button(), or of a handle to either. Null for none.
template <class T>
Button* ButtonOf(const T& part) {
  if constexpr (std::derived_from<T, Button>)
    return const_cast<T*>(&part);
  else if constexpr (std::derived_from<T, Component>)
    return ButtonOf(part.Button());
  else
    return part ? ButtonOf(*part) : nullptr;
}

}  // namespace Tarsel

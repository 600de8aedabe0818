#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// Shows or hides a part that a template may lack.
inline void Show(const Ptr<Object>& part, bool isShown) {
  if (part) part->SetActive(isShown);
}
template <class T>
void Show(const Ptr<T>& part, bool isShown) {
  if (part) part->Host().SetActive(isShown);
}

}  // namespace Korvane

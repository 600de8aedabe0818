#pragma once

#include "engine/ui/layout_group.h"
#include "framework/framework.h"

namespace Korvane {

// A list counts its rows by its size, which a screen that has only just been shown hasn't given it yet.
inline void LayOutScreenOf(const Component& list) {
  const Object* screen = &list.Host();
  while (screen->Parent()) screen = screen->Parent();
  LayoutGroup::RebuildNow(*screen);
}

}  // namespace Korvane

#pragma once

#include <string_view>

#include "framework/framework.h"
#include "framework/hook.h"

namespace Korvane {

// Whether an item is marked as new; the red dots of events ask. The table of badges sets this.
inline Hook<bool(std::string_view key)> HasItemBadge{"HasItemBadge", [](std::string_view) { return false; }};

}  // namespace Korvane

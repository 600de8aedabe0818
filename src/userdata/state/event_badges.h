#pragma once

#include <functional>
#include <string_view>

#include "framework/framework.h"

namespace Korvane {

// Whether an item is marked as new; the red dots of events ask. The table of badges sets this.
inline std::function<bool(std::string_view key)> HasItemBadge = [](std::string_view) { return false; };

}  // namespace Korvane

#pragma once

#include <map>
#include <string>

namespace Korvane {

// By the names that journeys use; items by their ids.
using Counts = std::map<std::string, int64_t>;

Counts CountAccount();
// For "expect change".
const Counts& RememberCounts();

}  // namespace Korvane

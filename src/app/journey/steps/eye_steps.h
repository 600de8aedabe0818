#pragma once

#include <string>

#include "framework/framework.h"

namespace Korvane {

// The kind is "scene", "popup", "text", "element" or "event".
bool IsThere(std::string_view kind, const std::string& what);

}  // namespace Korvane

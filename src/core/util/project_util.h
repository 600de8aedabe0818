#pragma once

#include <string>
#include <string_view>

#include "framework/framework.h"

namespace Korvane {

// Small helpers that need no state.
struct ProjectUtil {
  // A text as tables store it: "//" stands for "/", and the two characters "\n" for a line break.
  static std::string CheckString(std::string_view text);
};

}  // namespace Korvane

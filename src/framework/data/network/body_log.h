#pragma once

#include <string_view>

#include "framework/framework.h"

namespace Tarsel {

// Logs a request's or reply's time and body, with tokens, passwords and the like left out. Players' builds
// log no bodies.
void LogBody(std::string_view direction, std::string_view apiName, std::string_view json);

}  // namespace Tarsel

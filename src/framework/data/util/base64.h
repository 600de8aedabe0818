#pragma once

#include <string>
#include <string_view>

#include "framework/framework.h"

namespace Tarsel {

std::string ToBase64(std::string_view bytes);
// Throws FormatError for anything else.
std::string FromBase64(std::string_view text);

}  // namespace Tarsel

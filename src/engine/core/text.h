#pragma once

#include <string>
#include <string_view>

namespace engine {

// Latin letters; others stay.
std::string ToLower(std::string text);

// Every occurrence, from the left.
std::string ReplaceAll(std::string text, std::string_view part, std::string_view by);

}  // namespace engine

#pragma once

#include <string_view>

#include <glm/vec2.hpp>

namespace Korvane {

// "9:21" → a screen of that shape and so many pixels high. Throws std::invalid_argument.
glm::ivec2 SizeOfShape(std::string_view shape, int height = 1920);

}  // namespace Korvane

#pragma once

#include <string_view>

#include "engine/draw/shapes.h"

namespace engine {

constexpr float signSize = 128;  // pixels of a side

// Of a point in a square from -48 to 48.
using SignPainting = shapes::Ink (*)(glm::vec2 point);

// Null for an unknown name.
SignPainting FindSign(std::string_view name);

}  // namespace engine

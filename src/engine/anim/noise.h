#pragma once

#include <glm/gtc/noise.hpp>

namespace engine {

// Smooth and the same for the same place; about 0 to 1, and 0.5 at whole numbers.
inline float Noise(float x, float y) { return 0.5f + 0.5f * glm::perlin(glm::vec2(x, y)); }

}  // namespace engine

#pragma once

#include <variant>

#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

#include "engine/core/bounds.h"

namespace engine {

// A sphere, or a capsule: everything near a line.
struct RoundShape {
  glm::vec3 from{0}, to{0};
  float radius = 0;
  friend bool operator==(const RoundShape&, const RoundShape&) = default;
};
struct BoxShape {
  glm::vec3 center{0}, half{0};
  glm::quat rotation{1, 0, 0, 0};
  friend bool operator==(const BoxShape&, const BoxShape&) = default;
};
using Shape = std::variant<RoundShape, BoxShape>;

// How two shapes stand to each other.
struct ShapeTouch {
  float distance = 0;   // negative where they overlap
  glm::vec3 normal{0};  // from the second to the first
  glm::vec3 point{0};   // on the second
};
ShapeTouch MeasureTouch(const Shape& first, const Shape& second);

Bounds BoundsOf(const Shape& shape);
glm::vec3 ClosestPointOf(const Shape& shape, glm::vec3 point);
bool HasSize(const Shape& shape);

}  // namespace engine

#pragma once

#include <algorithm>
#include <cmath>

#include <glm/trigonometric.hpp>
#include <glm/vec3.hpp>

namespace Korvane {

// Directions and distances as a battle needs them.

inline glm::vec3 Level(glm::vec3 direction) { return {direction.x, 0, direction.z}; }

// Of length 1; zero for one without length.
inline glm::vec3 UnitOf(glm::vec3 direction) {
  float length = std::sqrt(direction.x * direction.x + direction.y * direction.y + direction.z * direction.z);
  return length > 0.00001f ? direction / length : glm::vec3(0);
}

// About the vertical axis; +z turns towards +x.
inline glm::vec3 Turned(glm::vec3 direction, float degrees) {
  float angle = glm::radians(degrees), cosine = std::cos(angle), sine = std::sin(angle);
  return {direction.x * cosine + direction.z * sine, direction.y, direction.z * cosine - direction.x * sine};
}

// In degrees, from 0 to 180; 0 where one has no length.
inline float AngleBetween(glm::vec3 a, glm::vec3 b) {
  a = UnitOf(a), b = UnitOf(b);
  if (a == glm::vec3(0) || b == glm::vec3(0)) return 0;
  return glm::degrees(std::acos(std::clamp(a.x * b.x + a.y * b.y + a.z * b.z, -1.0f, 1.0f)));
}

}  // namespace Korvane

#pragma once

#include <glm/vec3.hpp>

namespace engine {

// An upright box in the world.
struct Bounds {
  glm::vec3 min{0}, max{0};
  glm::vec3 Size() const { return max - min; }
  glm::vec3 Center() const { return (min + max) * 0.5f; }
  bool Contains(glm::vec3 p) const {
    return p.x >= min.x && p.y >= min.y && p.z >= min.z && p.x <= max.x && p.y <= max.y && p.z <= max.z;
  }
};

}  // namespace engine

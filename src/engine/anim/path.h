#pragma once

#include <vector>

#include <glm/vec3.hpp>

#include "engine/anim/tween.h"

namespace engine {

// A way through points that can be travelled at even speed.
class Path {
 public:
  Path(std::vector<glm::vec3> points, PathKind kind, bool closed);

  float Length() const { return _lengths.empty() ? 0 : _lengths.back(); }
  // After a share of its length, from 0 to 1.
  glm::vec3 At(float share) const;
  // Of length 1; zero where all points are one.
  glm::vec3 DirectionAt(float share) const;

 private:
  size_t StretchAt(float share) const;

  std::vector<glm::vec3> _samples;
  std::vector<float> _lengths;  // from the start to each sample
};

}  // namespace engine

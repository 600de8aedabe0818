#pragma once

#include <vector>

#include <glm/vec3.hpp>

namespace engine {

// A place on a path that can be moved along it.
class PathInterpolator {
 public:
  PathInterpolator() = default;
  explicit PathInterpolator(std::vector<glm::vec3> path);

  bool Empty() const { return _path.size() < 2; }
  glm::vec3 Position() const;
  // Where the path leads from here; zero on one without length.
  glm::vec3 Direction() const;
  float Distance() const { return _distance; }  // from the start
  float RemainingDistance() const { return Length() - _distance; }
  float Length() const { return _starts.empty() ? 0 : _starts.back(); }

  void MoveTo(float distance);
  void MoveToClosest(glm::vec3 point);

 private:
  std::vector<glm::vec3> _path;
  std::vector<float> _starts;  // the distance at which each point comes
  size_t _segment = 0;
  float _distance = 0;
};

}  // namespace engine

/*
 * Keeps a place on a polyline as a distance from its start, together with the segment that
 * distance falls in. The constructor adds up the lengths once, MoveTo sets distance and segment
 * together, and Position and Direction read them. MoveToClosest only works out a distance and
 * leaves the move to MoveTo.
 */
#include "engine/navigation/path_interpolator.h"

#include <algorithm>

#include <glm/geometric.hpp>

namespace engine {

PathInterpolator::PathInterpolator(std::vector<glm::vec3> path) : _path(std::move(path)) {
  _starts.reserve(_path.size());
  for (size_t i = 0; i < _path.size(); ++i)
    _starts.push_back(i == 0 ? 0 : _starts.back() + glm::distance(_path[i - 1], _path[i]));
}

glm::vec3 PathInterpolator::Position() const {
  if (Empty()) return _path.empty() ? glm::vec3(0) : _path.front();
  float length = _starts[_segment + 1] - _starts[_segment];
  // With points at distances 0, 3 and 7, a distance of 4 lies in segment 1 and gives (4 - 3) / 4 =
  // 0.25.
  float share = length > 0 ? (_distance - _starts[_segment]) / length : 0;
  return glm::mix(_path[_segment], _path[_segment + 1], share);
}

glm::vec3 PathInterpolator::Direction() const {
  if (Empty()) return {};
  auto along = _path[_segment + 1] - _path[_segment];
  float length = glm::length(along);
  return length > 1e-5f ? along / length : glm::vec3(0);
}

void PathInterpolator::MoveTo(float distance) {
  if (Empty()) return;
  _distance = std::clamp(distance, 0.0f, Length());
  while (_segment + 2 < _path.size() && _starts[_segment + 1] <= _distance) ++_segment;
  while (_segment > 0 && _starts[_segment] > _distance) --_segment;
}

void PathInterpolator::MoveToClosest(glm::vec3 point) {
  float nearest = std::numeric_limits<float>::max();
  float best = 0;
  for (size_t i = 0; i + 1 < _path.size(); ++i) {
    auto along = _path[i + 1] - _path[i];
    float squared = glm::dot(along, along);
    float share = squared > 0 ? std::clamp(glm::dot(point - _path[i], along) / squared, 0.0f, 1.0f) : 0;
    float distance = glm::distance(point, _path[i] + along * share);
    // On a tie the earlier segment wins, so a path that crosses itself yields the smaller
    // distance.
    if (distance >= nearest) continue;
    nearest = distance;
    best = _starts[i] + share * (_starts[i + 1] - _starts[i]);
  }
  MoveTo(best);
}

}  // namespace engine

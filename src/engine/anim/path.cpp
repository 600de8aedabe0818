/*
 * Turns points into a chain of straight stretches and notes the length up to each sample, so that
 * travel goes by distance and not by point. The constructor does this once. At and DirectionAt
 * then search the lengths for the stretch that a share falls in, and work from its two ends.
 */
#include "engine/anim/path.h"

#include <glm/geometric.hpp>
#define GLM_ENABLE_EXPERIMENTAL  // newer versions want it for the spline
#include <glm/gtx/spline.hpp>

namespace engine {
namespace {

constexpr int samplesPerStretch = 20;

std::vector<glm::vec3> Smoothed(const std::vector<glm::vec3>& points, bool closed) {
  auto count = static_cast<int>(points.size());
  // A closed path wraps round, so -1 is the last point. An open one repeats its end points as the
  // outer neighbours the spline asks for.
  auto at = [&](int i) {
    return points[static_cast<size_t>(closed ? (i + count) % count : std::clamp(i, 0, count - 1))];
  };
  std::vector<glm::vec3> samples{points.front()};
  // Each stretch leaves out its start, which the one before has added. Four points give 61 samples
  // when open and 81 when closed.
  for (int i = 0; i < (closed ? count : count - 1); ++i)
    for (int s = 1; s <= samplesPerStretch; ++s)
      samples.push_back(
          glm::catmullRom(at(i - 1), at(i), at(i + 1), at(i + 2), static_cast<float>(s) / samplesPerStretch));
  return samples;
}

}  // namespace

Path::Path(std::vector<glm::vec3> points, PathKind kind, bool closed) {
  auto same = [](glm::vec3 a, glm::vec3 b) { return glm::distance(a, b) < 1e-5f; };
  points.erase(std::unique(points.begin(), points.end(), same), points.end());
  // The way back to the start is added later, so a repeated first point would be there twice.
  if (closed && points.size() > 1 && same(points.front(), points.back())) points.pop_back();
  if (kind == PathKind::CatmullRom && points.size() > 2) {
    _samples = Smoothed(points, closed);
  } else {
    _samples = std::move(points);
    if (closed && _samples.size() > 1) _samples.push_back(_samples.front());
  }
  float length = 0;
  for (size_t i = 0; i < _samples.size(); ++i) {
    if (i > 0) length += glm::distance(_samples[i - 1], _samples[i]);
    _lengths.push_back(length);
  }
}

// The index of the sample where the stretch ends.
size_t Path::StretchAt(float share) const {
  auto at = std::upper_bound(_lengths.begin(), _lengths.end(), share * Length());
  // Keeps a sample on both sides of the stretch: at share 1 the search runs past the end, and the
  // last index is taken. Needs two samples or more, which the callers check.
  return std::clamp<size_t>(static_cast<size_t>(at - _lengths.begin()), 1, _lengths.size() - 1);
}

glm::vec3 Path::At(float share) const {
  if (_samples.size() < 2) return _samples.empty() ? glm::vec3(0) : _samples.front();
  auto end = StretchAt(share);
  float stretch = _lengths[end] - _lengths[end - 1];
  // With lengths 0, 2, 6 and share 0.5 the distance is 3, in the stretch ending at index 2, and
  // along is (3 - 2) / 4 = 0.25.
  float along = stretch > 0 ? (share * Length() - _lengths[end - 1]) / stretch : 1;
  return glm::mix(_samples[end - 1], _samples[end], along);
}

glm::vec3 Path::DirectionAt(float share) const {
  if (_samples.size() < 2) return glm::vec3(0);
  auto end = StretchAt(share);
  auto way = _samples[end] - _samples[end - 1];
  float length = glm::length(way);
  return length > 0 ? way / length : glm::vec3(0);
}

}  // namespace engine

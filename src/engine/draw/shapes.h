/*
 * Signed distance functions, and a small compositor that turns distances into grey and alpha. A
 * point is measured against one or more shapes, Cut can take one shape out of another, and the
 * result goes to an Ink, which holds the state of one spot. Later calls to Ink lie over earlier
 * ones, so their order shows.
 */
#pragma once

#include <cmath>
#include <initializer_list>

#include <glm/glm.hpp>
#include <glm/gtc/constants.hpp>

// How the engine draws its own sprites.
namespace engine::shapes {

using glm::vec2;
using glm::vec4;

// Distances to the edge of a shape: negative inside. y points up.

inline float Circle(vec2 p, vec2 center, float radius) { return glm::distance(p, center) - radius; }
// The box is shrunk by the radius and the result lowered by it, so round corners stay within
// `half`. For half {2, 1} the centre gives -1.
inline float Slab(vec2 p, vec2 center, vec2 half, float radius = 0) {
  auto d = glm::abs(p - center) - half + radius;
  return glm::length(glm::max(d, 0.0f)) + std::min(std::max(d.x, d.y), 0.0f) - radius;
}
// Both ends are round, since the nearest point is held on the segment. The ends must differ: their
// squared distance is a divisor.
inline float Line(vec2 p, vec2 from, vec2 to, float width) {
  auto along = to - from;
  float part = std::clamp(glm::dot(p - from, along) / glm::dot(along, along), 0.0f, 1.0f);
  return glm::distance(p, from + along * part) - width / 2;
}
inline float Polygon(vec2 p, std::initializer_list<vec2> corners) {
  float nearest = 1e9f;
  bool inside = false;
  auto previous = *(corners.end() - 1);
  for (auto corner : corners) {
    nearest = std::min(nearest, Line(p, previous, corner, 0));
    // Each side crossed by a ray to the right flips the state. A flat side fails the first test,
    // so it does not divide by zero.
    if ((corner.y > p.y) != (previous.y > p.y) &&
        p.x < (previous.x - corner.x) * (p.y - corner.y) / (previous.y - corner.y) + corner.x)
      inside = !inside;
    previous = corner;
  }
  return inside ? -nearest : nearest;
}
inline float Star(vec2 p, float points, float outer, float inner) {
  float sector = glm::two_pi<float>() / points;
  float angle = std::atan2(p.x, p.y);
  // Folds all points onto half a sector beside one tip. With 5 points a sector is 72°, so 100°
  // becomes 28°.
  angle = std::abs(angle - sector * std::round(angle / sector));
  vec2 folded = vec2(std::sin(angle), std::cos(angle)) * glm::length(p);
  vec2 tip{0, outer}, notch = vec2(std::sin(sector / 2), std::cos(sector / 2)) * inner;
  auto edge = glm::normalize(notch - tip);
  float side = (folded.x - tip.x) * -edge.y + (folded.y - tip.y) * edge.x;
  float off = Line(folded, tip, notch, 0);
  return side > 0 ? off : -off;
}
inline float Cut(float shape, float hole) { return std::max(shape, -hole); }

// Grey and its alpha, laid one over the other.
struct Ink {
  float sharpness = 1;         // pixels of a unit
  float light = 0, alpha = 0;  // light is multiplied by alpha

  Ink& Add(float distance, float tone, float strength = 1) {
    // An edge through the middle of a pixel covers half of it; full cover begins half a pixel
    // inside.
    float part = std::clamp(0.5f - distance * sharpness, 0.0f, 1.0f) * strength;
    light = light * (1 - part) + tone * part;
    alpha = alpha * (1 - part) + part;
    return *this;
  }
  // As dark as the shape is near.
  Ink& Shade(float distance, float softness, float strength) {
    float part = std::clamp(0.5f - distance / softness, 0.0f, 1.0f);
    // Distance -1 counts as wholly inside while sharpness is at least 0.5, so only the eased
    // strength decides.
    return Add(-1, 0, part * part * (3 - 2 * part) * strength);
  }
};

}  // namespace engine::shapes

/*
 * Keeps a list of round bodies and flat patches in space and paints it without a depth buffer.
 * Patch works out the axes of a patch on a ball, Transform moves a tail of the list, and Draw
 * brings everything into view, sorts it from far to near and paints over what lies behind.
 */
#include "engine/draw/solids.h"

namespace engine {
namespace {

// Blue is darkened less, so shadows turn slightly cold.
Color Darkened(Color color, float light) {
  return {color.r * light, color.g * light, color.b * light * 1.1f, color.a};
}

}  // namespace

void Solids::Patch(glm::vec3 center, float radius, glm::vec3 direction, glm::vec2 halfSize, Color color,
                   float slant) {
  direction = glm::normalize(direction);
  // The direction must be neither zero nor straight up or down, where this cross product has no
  // length.
  auto across = glm::normalize(glm::cross(glm::vec3(0, 1, 0), direction));
  // Turns the unit vector about the direction, to which it is at right angles.
  if (slant != 0) across = across * std::cos(slant) + glm::cross(direction, across) * std::sin(slant);
  Solid patch{center, center + direction * radius, radius, radius, color};
  patch.across = across * halfSize.x;
  patch.along = glm::cross(direction, across) * halfSize.y;
  patch.isPatch = true;
  _solids.push_back(patch);
}

void Solids::Transform(const glm::mat4& matrix, size_t count) {
  // One column stands for the whole scale, so the matrix should enlarge equally in all directions.
  float scale = glm::length(glm::vec3(matrix[0]));
  for (auto& solid : std::span(_solids).subspan(count)) {
    solid.from = matrix * glm::vec4(solid.from, 1);
    solid.to = matrix * glm::vec4(solid.to, 1);
    solid.fromRadius *= scale;
    solid.toRadius *= scale;
    // The 0 keeps shifts out: these are offsets, not points.
    solid.across = matrix * glm::vec4(solid.across, 0);
    solid.along = matrix * glm::vec4(solid.along, 0);
  }
}

void Solids::Draw(Painter& painter, const Look& look) const {
  struct Seen {
    glm::vec3 from, to;
    const Solid* solid;
    float depth;
  };
  static auto& seen = *new std::vector<Seen>();  // kept from frame to frame
  seen.clear();
  float scale = painter.PixelsOfUnit();
  for (auto& solid : _solids) {
    auto from = painter.ToView(solid.from), to = painter.ToView(solid.to);
    // A patch is nearer than the middle of its ball by its place on it, or turned away.
    if (solid.isPatch && to.z >= from.z - solid.fromRadius * 0.12f) continue;
    // Less than the 0.12 tested above, so a visible patch still sorts in front of its ball's
    // middle.
    float depth = solid.isPatch ? to.z - solid.fromRadius * 0.1f : (from.z + to.z) / 2;
    seen.push_back({from, to, &solid, depth});
  }
  // Equal depths keep the order in which they were added, which avoids flicker.
  std::sort(seen.begin(), seen.end(),
            [](auto& a, auto& b) { return a.depth != b.depth ? a.depth > b.depth : a.solid < b.solid; });

  // All rims come before all bodies, so bodies cover the rims between them and only the outline of
  // the figure remains.
  if (look.rimWidth > 0)
    for (auto& [from, to, solid, depth] : seen) {
      if (solid->isPatch) continue;
      auto rim = look.rim.a > 0 ? look.rim : Darkened(solid->color * look.tint, 0.36f);
      painter.DrawLimb(from, (solid->fromRadius + look.rimWidth) * scale, to,
                       (solid->toRadius + look.rimWidth) * scale, rim);
    }
  for (auto& [from, to, solid, depth] : seen) {
    auto color = solid->color * look.tint;
    color = Lerp(color, look.coat.WithAlpha(color.a), look.coat.a);
    if (solid->isPatch)
      painter.DrawPatch(to, painter.ToView(solid->to + solid->across) - to,
                        painter.ToView(solid->to + solid->along) - to, color);
    else
      painter.DrawLimb(from, solid->fromRadius * scale, to, solid->toRadius * scale, color);
  }
}

}  // namespace engine

#pragma once

#include <glm/vec3.hpp>

#include "engine/draw/painter.h"

namespace engine {

// Round bodies in space, in soft colours and with a dark rim: what figures without art are made of.
//
//   Solids solids;
//   solids.Ball({0, 1.3f, 0}, 0.4f, skin);
//   solids.Limb({0, 0.4f, 0}, 0.25f, {0, 0.8f, 0}, 0.2f, coat);
//   solids.Draw(painter);
class Solids {
 public:
  struct Solid {
    glm::vec3 from{0}, to{0};
    float fromRadius = 0, toRadius = 0;
    Color color;
    // A flat patch instead, such as an eye: half its width and height.
    glm::vec3 across{0}, along{0};
    bool isPatch = false;
  };

  void Clear() { _solids.clear(); }
  void Ball(glm::vec3 center, float radius, Color color) { Limb(center, radius, center, radius, color); }
  void Limb(glm::vec3 from, float fromRadius, glm::vec3 to, float toRadius, Color color) {
    _solids.push_back({from, to, fromRadius, toRadius, color});
  }
  // On the surface of a ball, in a direction from its middle; seen only from that side. `slant` raises
  // its right end, in radians.
  void Patch(glm::vec3 center, float radius, glm::vec3 direction, glm::vec2 halfSize, Color color,
             float slant = 0);

  // Moves, turns and enlarges all that came after the first `count`.
  void Transform(const glm::mat4& matrix, size_t count = 0);
  size_t Count() const { return _solids.size(); }
  const std::vector<Solid>& All() const { return _solids; }

  struct Look {
    Color tint;             // multiplies
    Color rim{0, 0, 0, 0};  // without alpha each part's own colour, darkened
    float rimWidth = 0.03f;
    Color coat{1, 1, 1, 0};  // laid over all as far as it is opaque
  };
  void Draw(Painter& painter, const Look& look) const;
  void Draw(Painter& painter) const { Draw(painter, Look()); }

 private:
  std::vector<Solid> _solids;
};

}  // namespace engine

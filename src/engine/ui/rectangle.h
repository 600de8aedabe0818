#pragma once

#include <array>

#include <glm/vec2.hpp>

#include "engine/object/object.h"

namespace engine {

struct Box {
  glm::vec2 min{0}, max{0};
  glm::vec2 Size() const { return max - min; }
  glm::vec2 Center() const { return (min + max) * 0.5f; }
  bool Contains(glm::vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x <= max.x && p.y <= max.y; }
  // The largest one in its middle that has the shape of `size`.
  Box Fit(glm::vec2 size) const {
    auto scale = Size() / glm::max(size, glm::vec2(1e-3f));
    auto half = size * std::min(scale.x, scale.y) * 0.5f;
    return {Center() - half, Center() + half};
  }
};

// The place and size of an interface element. Its corners hang on anchors, which are fractions of the
// parent's rectangle; y grows upwards. Everything is computed when asked for, so settings may change at
// any time.
class Rectangle : public Component {
  COMPONENT(Rectangle, Component)
  SETTINGS((glm::vec2, anchorMin, 0.5f, 0.5f), (glm::vec2, anchorMax, 0.5f, 0.5f),
           (glm::vec2, pivot, 0.5f, 0.5f),
           (glm::vec2, anchoredPosition, 0.0f, 0.0f),  // of the pivot, from its place between the anchors
           (glm::vec2, sizeDelta, 100.0f, 100.0f))     // size beyond the distance of the anchors
 public:
  glm::vec2 Size() const;
  void SetSize(glm::vec2 size);  // changes sizeDelta
  float Width() const { return Size().x; }
  float Height() const { return Size().y; }
  void SetWidth(float width) { SetSize({width, Size().y}); }
  void SetHeight(float height) { SetSize({Size().x, height}); }

  // Distances of the lower left corner from the lower anchor, and of the upper right from the upper one.
  glm::vec2 OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
  glm::vec2 OffsetMax() const { return anchoredPosition + sizeDelta * (glm::vec2(1) - pivot); }
  void SetOffsetMin(glm::vec2 offset);
  void SetOffsetMax(glm::vec2 offset);
  // Fills the parent.
  void Stretch();

  // Relative to the pivot.
  Box LocalBox() const;
  // Lower left, upper left, upper right, lower right.
  std::array<glm::vec3, 4> WorldCorners() const;

  // Of the pivot, relative to the parent's.
  glm::vec2 LocalPosition() const { return AnchorPoint() + anchoredPosition; }
  void SetLocalPosition(glm::vec2 position) { anchoredPosition = position - AnchorPoint(); }

 private:
  const Rectangle* ParentRectangle() const;
  glm::vec2 AnchorPoint() const;
};

}  // namespace engine

/*
 * Computes an element's size and place from its anchors, pivot and parent. Nothing is stored: Size
 * climbs through the parents as long as the anchors lie apart, and the setters turn a wish back
 * into sizeDelta and anchoredPosition.
 */
#include "engine/ui/rectangle.h"

namespace engine {

REGISTER_COMPONENT(Rectangle);

const Rectangle* Rectangle::ParentRectangle() const {
  auto* parent = Host().Parent();
  return parent ? parent->Rectangle().Get() : nullptr;
}

glm::vec2 Rectangle::Size() const {
  auto* parent = ParentRectangle();
  if (!parent || anchorMin == anchorMax) return sizeDelta;
  // A parent 400 wide, anchors at 0.25 and 0.75 and a sizeDelta of 20 give 220.
  return parent->Size() * (anchorMax - anchorMin) + sizeDelta;
}

void Rectangle::SetSize(glm::vec2 size) { sizeDelta += size - Size(); }

void Rectangle::SetOffsetMin(glm::vec2 offset) {
  auto change = offset - OffsetMin();
  sizeDelta -= change;
  // Moving the pivot along by this share keeps the upper right corner where it is.
  anchoredPosition += change * (glm::vec2(1) - pivot);
}

void Rectangle::SetOffsetMax(glm::vec2 offset) {
  auto change = offset - OffsetMax();
  sizeDelta += change;
  anchoredPosition += change * pivot;
}

void Rectangle::Stretch() {
  anchorMin = glm::vec2(0);
  anchorMax = glm::vec2(1);
  anchoredPosition = sizeDelta = glm::vec2(0);
}

Box Rectangle::LocalBox() const {
  auto size = Size();
  return {-pivot * size, (glm::vec2(1) - pivot) * size};
}

std::array<glm::vec3, 4> Rectangle::WorldCorners() const {
  auto box = LocalBox();
  auto& host = Host();
  return {host.ToWorld({box.min, 0}), host.ToWorld({box.min.x, box.max.y, 0}), host.ToWorld({box.max, 0}),
          host.ToWorld({box.max.x, box.min.y, 0})};
}

glm::vec2 Rectangle::AnchorPoint() const {
  auto* parent = ParentRectangle();
  if (!parent) return glm::vec2(0);
  // Under a parent 400 wide with pivot 0.5, anchors at 1 give 200.
  return parent->Size() * (anchorMin + (anchorMax - anchorMin) * pivot - parent->pivot);
}

}  // namespace engine

/*
 * Works out a mask's padded rectangle and tests world points against it in the object's own
 * coordinates.
 */
#include "engine/ui/mask.h"

namespace engine {

REGISTER_COMPONENT(RectMask);
REGISTER_COMPONENT(ShapeMask);

Box RectMask::LocalBox() const {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle) return {};
  auto box = rectangle->LocalBox();
  return {box.min + glm::vec2(padding.x, padding.y), box.max - glm::vec2(padding.z, padding.w)};
}

bool RectMask::Contains(glm::vec3 worldPoint) const {
  auto scale = Host().Scale();
  // A scale of 0 can't be inverted, so it is ruled out before ToLocal.
  return scale.x != 0 && scale.y != 0 && LocalBox().Contains(glm::vec2(Host().ToLocal(worldPoint)));
}

}  // namespace engine

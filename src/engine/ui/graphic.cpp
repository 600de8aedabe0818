/*
 * Gives graphics a rectangle and tests touches against it in the object's own space, less the
 * padding.
 */
#include "engine/ui/graphic.h"

namespace engine {

REGISTER_COMPONENT(Graphic);
REGISTER_COMPONENT(TouchArea);

void Graphic::OnCreated() { GetOrAdd<Rectangle>(); }

bool Graphic::IsHit(glm::vec3 worldPoint) const {
  auto* rectangle = Host().Rectangle().Get();
  auto scale = Host().Scale();
  // A scale of 0 has no way back from world to local space.
  if (!rectangle || scale.x == 0 || scale.y == 0) return false;
  auto box = rectangle->LocalBox();
  box.min += glm::vec2(raycastPadding.x, raycastPadding.y);
  box.max -= glm::vec2(raycastPadding.z, raycastPadding.w);
  return box.Contains(glm::vec2(Host().ToLocal(worldPoint)));
}

}  // namespace engine

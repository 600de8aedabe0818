#pragma once

#include <vector>

#include "engine/object/layers.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"

namespace engine {

// What a cast met; false for nothing.
struct RayHit {
  Ptr<engine::Collider> collider;
  glm::vec3 point{0}, normal{0};  // of the surface, towards where the cast came from
  float distance = 0;
  explicit operator bool() const { return collider != nullptr; }
};

// Questions to the physical world, as objects stand now. Casts see no colliders they start in.
struct Physics {
  enum class Triggers { Ignored, Met };

  static RayHit RayCast(glm::vec3 from, glm::vec3 direction, float distance, LayerMask layers = allLayers,
                        Triggers triggers = Triggers::Ignored);
  // All on the way, the nearest first.
  static std::vector<RayHit> RayCastAll(glm::vec3 from, glm::vec3 direction, float distance,
                                        LayerMask layers = allLayers, Triggers triggers = Triggers::Ignored);
  static RayHit LineCast(glm::vec3 from, glm::vec3 to, LayerMask layers = allLayers,
                         Triggers triggers = Triggers::Ignored) {
    return RayCast(from, to - from, glm::distance(from, to), layers, triggers);
  }
  // A sphere on its way; `distance` is that of its centre.
  static RayHit SphereCast(glm::vec3 from, float radius, glm::vec3 direction, float distance,
                           LayerMask layers = allLayers, Triggers triggers = Triggers::Ignored);

  // All that a sphere touches, in the order of their creation.
  static std::vector<Collider*> OverlapSphere(glm::vec3 center, float radius, LayerMask layers = allLayers,
                                              Triggers triggers = Triggers::Ignored);
  static bool CheckSphere(glm::vec3 center, float radius, LayerMask layers = allLayers) {
    return !OverlapSphere(center, radius, layers).empty();
  }
};

}  // namespace engine

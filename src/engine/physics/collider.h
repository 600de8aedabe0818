#pragma once

#include <memory>

#include "engine/core/bounds.h"
#include "engine/object/object.h"
#include "engine/physics/contact.h"
#include "engine/physics/touch.h"

namespace engine {

class RigidBody;

// A shape that touches others. It moves, turns and grows with its object; without a size it touches nothing.
// Which layers meet is fixed (object/layers.h), and colliders below one body never meet each other.
//
// Switched off (SetEnabled, or its object hidden) it leaves whatever it touched; switched on again, also
// before the next step, it enters anew. A destroyed one goes without a word. Changed sizes count from the
// next physics step on.
class Collider : public Component {
  COMPONENT(Collider, Component)
  SETTINGS((glm::vec3, center, 0.0f),  // in its object's coordinates
           (bool, isTrigger))          // only reports; solid ones keep bodies out
 public:
  Collider();
  ~Collider() override;

  // As it stands in the world.
  virtual Shape WorldShape() const = 0;
  // The body on its object or the nearest above; null for a fixed one.
  RigidBody* Body() const;
  Bounds WorldBounds() const { return BoundsOf(WorldShape()); }
  // Of the shape, to a point; inside it, the point itself.
  glm::vec3 ClosestPoint(glm::vec3 point) const { return ClosestPointOf(WorldShape(), point); }

 protected:
  void OnActivated() override;
  void OnDeactivated() override;

 private:
  friend class PhysicsWorld;
  struct Form;
  std::unique_ptr<Form> _form;
};

class SphereCollider final : public Collider {
  COMPONENT(SphereCollider, Collider)
  SETTINGS((float, radius, 0.5f))
 public:
  Shape WorldShape() const override;
};

class BoxCollider final : public Collider {
  COMPONENT(BoxCollider, Collider)
  SETTINGS((glm::vec3, size, 1.0f))
 public:
  Shape WorldShape() const override;
};

ENUM(Axis, X, Y, Z);

class CapsuleCollider final : public Collider {
  COMPONENT(CapsuleCollider, Collider)
  SETTINGS((float, radius, 0.5f), (float, height, 2.0f),  // from end to end
           (engine::Axis, axis, engine::Axis::Y))
 public:
  Shape WorldShape() const override;
};

}  // namespace engine

#pragma once

#include "engine/anim/gradient.h"
#include "engine/draw/particle_system.h"
#include "engine/physics/collider.h"
#include "framework/framework.h"

namespace Korvane {

// The ring under the controlled hero that knows whether an enemy is near enough to be struck, or too near to
// be shot at.
class ControlMarkerRange final : public Component, public ContactHandler {
  COMPONENT(ControlMarkerRange, Component)
  SETTINGS((Ptr<ParticleSystem>, _particle_Ring), (Ptr<ParticleSystem>, _particle_Bottom), (bool, LongRange),
           (Gradient, GradientRing_Melee), (Gradient, GradientRing_Range), (Gradient, GradientRing_Normal),
           (Gradient, GradientBottom_Melee), (Gradient, GradientBottom_Range),
           (Gradient, GradientBottom_Normal))
 public:
  void Initialize(bool isLongRange) { LongRange = isLongRange; }
  bool CanAttack() const { return LongRange != _hasEnemy; }

 protected:
  void OnStep() override;

 private:
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
  bool HearsStay() const override { return false; }
  void SetParticleColor();

  std::vector<Ptr<engine::Collider>> _enemyInRange;
  bool _hasEnemy = false;
};

}  // namespace Korvane

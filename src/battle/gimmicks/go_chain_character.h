#pragma once

#include "engine/core/lifetime.h"
#include "engine/draw/line_renderer.h"
#include "framework/framework.h"

namespace Korvane {

class DamageParameter;
class GoCharacterBase;
class GoCollisionAttacker;

// A chain between a boss and a character. It hurts whom it touches.
class GoChainCharacter final : public Component {
  COMPONENT(GoChainCharacter, Component)
  SETTINGS((Ptr<Object>, _root), (Ptr<GoCollisionAttacker>, _hitBox),
           (std::vector<Ptr<LineRenderer>>, _lineRenderers, 1), (int, _posCount, 2),
           (std::string, _hitEffect, "Common/vfx_common_hit_01"))
 public:
  // After each `colliderResetTime` seconds it hurts those who still touch it anew; 0 for never.
  void Initialize(GoCharacterBase& parent, GoCharacterBase& target,
                  std::shared_ptr<DamageParameter> damageParameter, int knockback, float colliderResetTime);
  void Release();

 protected:
  void OnStep() override;

 private:
  void ListenToHits();

  LifePtr<GoCharacterBase> _parent, _target;
  float _colliderResetTime = 0, _elapsed = 0;
  Subscription _hits;
};

}  // namespace Korvane

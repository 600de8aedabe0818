#pragma once

#include "battle/missiles/go_missile_base.h"
#include "engine/anim/curve.h"
#include "engine/anim/tween.h"
#include "engine/draw/line_renderer.h"
#include "engine/draw/particle_system.h"

namespace Korvane {

class GoCollisionAttacker;

// A beam. It stands where it was shot, reaches as far as it can, and hurts whom it touches on the way.
class GoMissileLaserBase : public GoMissileBase {
  COMPONENT(GoMissileLaserBase, GoMissileBase)
 public:
  NESTED_ENUM(UpdateType, None, ParentPositionOnly, ParentPositionWithDirection);
  NESTED_ENUM(PenetrationType, Default, EnemyOnly, All);

  SETTINGS((Ptr<GoCollisionAttacker>, _hitBox), (Ptr<Object>, _hitEffectRoot),
           (UpdateType, _updateType),            // how it follows who shot it
           (bool, _selfUpdateTarget),            // turns to its target all the time
           (PenetrationType, _penetrationType),  // Default: stops at those it is out for; EnemyOnly: at
                                                 // obstacles; All: at walls
           (bool, _stopAtTarget))
 public:
  glm::vec3 GetHitBoxPosition() const override;

 protected:
  void OnAwake() override;
  void ShootInternal() override;
  void OnFlight(float delta) override { UpdateMissile(); }
  Task<> ShowWarningAsync() override;
  void Clear() override;
  bool IsCheckDestroyCondition() const override { return false; }
  Task<> CoroutineLifeTimeComplete() override;
  void DestroyProcess(E_MissileDestroyType destroyType, bool immediate) override;
  void DestroyMissile(E_MissileDestroyType destroyType) override;

  // Where it ends now, so far away.
  virtual void SetPosition(glm::vec3 endPos, float distance, bool isHit, glm::vec3 hitNormal);
  // Nothing is seen of it any more.
  virtual void Deactivate() { _isOff = true; }

 private:
  // Where it will strike, until it does.
  Task<> ShowWayAsync();
  void HideWay();
  void UpdateMissile();
  LayerMask TargetLayers() const;

  Ptr<CapsuleCollider> _capsuleCollider;
  Ptr<WarningAttackGuideBase> _way;
  float _maxDistance = 50;
  float _initHeight = 0;
  bool _isOff = false;
};

// Drawn as lines with several points.
class GoMissileLaser final : public GoMissileLaserBase {
  COMPONENT(GoMissileLaser, GoMissileLaserBase)
  SETTINGS((std::vector<Ptr<LineRenderer>>, _lineRenderers), (int, _posCount, 2))
 protected:
  void OnAwake() override;
  void SetPosition(glm::vec3 endPos, float distance, bool isHit, glm::vec3 hitNormal) override;
};

// Drawn as one line, whose material can change over time, with an effect at its end.
class GoMissileLaserAlt final : public GoMissileLaserBase {
  COMPONENT(GoMissileLaserAlt, GoMissileLaserBase)
 public:
  struct MaterialAnimationInfo {
    FIELDS((std::string, PropertyName), (Curve, AnimationCurve))
  };

  SETTINGS((Ptr<Object>, HitEffect), (float, HitOffset), (bool, useLaserRotation),
           (float, _positionYOverride, 1.0f), (std::vector<MaterialAnimationInfo>, _materialAnimationInfos))
 protected:
  void OnAwake() override;
  void ShootInternal() override;
  void SetPosition(glm::vec3 endPos, float distance, bool isHit, glm::vec3 hitNormal) override;
  void Deactivate() override;

 private:
  void CleanUp();

  Ptr<LineRenderer> _laser;
  std::vector<Ptr<ParticleSystem>> _effects, _hit;
  std::vector<Tween> _tweeners;
};

}  // namespace Korvane

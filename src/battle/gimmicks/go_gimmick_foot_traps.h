/*
 * Declares timed and foot-triggered spike traps over a shared base that owns the damaging part. A
 * creator carries the settings and passes its times to the trap it makes, which keeps them for its
 * Cycle. The timed trap chooses between clip and pictures by itself, while the triggered one
 * leaves the looks to subclasses through Ready, Attack and Normal. AddTrap has to have finished
 * before a strike can hurt, as ShowTrap finds nothing to switch on until then.
 */
#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "engine/anim/animator.h"
#include "engine/anim/tween.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

class GoTrapGround;

// Spikes in the floor: they rest, warn, strike, and rest again.
class GoGimmickFootTrapBase : public GoGimmickBase {
  COMPONENT(GoGimmickFootTrapBase, GoGimmickBase)
 protected:
  // Used by the timed trap; the triggered one has a virtual method for each of these phases.
  enum class State { Normal, Ready, Attack };
  // The part that hurts, hidden.
  Task<> AddTrap();
  // Turning it on also plays the spike sound; turning it off is silent.
  void ShowTrap(bool on);

 private:
  Ptr<GoTrapGround> _trap;
};

// ── By the clock ──

class GimmickCreatorFootTrapAutoTimer final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorFootTrapAutoTimer, GimmickCreatorBase)
 public:
  NESTED_ENUM(E_TrapPrefab, FootTrapAutoBase);

  // In seconds.
  SETTINGS((E_TrapPrefab, Prefab), (float, StartDelay), (float, WarningTime, 1.0f), (float, ActiveTime, 1.0f),
           (float, DeActiveTime, 1.0f))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

class GoGimmickFootTrapAutoTimer final : public GoGimmickFootTrapBase {
  COMPONENT(GoGimmickFootTrapAutoTimer, GoGimmickFootTrapBase)
  // Its states are moments of a clip, or else pictures.
  SETTINGS((Ptr<AnimationClipPlayer>, _animation), (Ptr<Object>, _baseImage), (Ptr<Object>, _warningImage),
           (Ptr<Object>, _activeImage))
 public:
  Task<> InitializeAsync(float startDelay, float warningTime, float activeTime, float deactivationTime);
  void Activate() override;
  void DeActivate() override;

 protected:
  // The tween's callback holds this trap and writes to its clip, so it must not outlive them.
  void OnDestroyed() override { _currentTweener.Kill(); }

 private:
  Routine Cycle();
  void Show(State state);
  // Asked anew at each Show: a clip that is set but inactive in the tree makes the trap use its
  // pictures.
  bool IsAnimationActive() const { return _animation && _animation->Host().ActiveInTree(); }

  float _startDelay = 0, _warningTime = 0, _activeTime = 0, _deactiveTime = 0;
  Tween _currentTweener;
};

// ── Under a foot ──

class GimmickCreatorTriggerFootTrap final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorTriggerFootTrap, GimmickCreatorBase)
 public:
  NESTED_ENUM(E_TrapPrefab, FootTrapTriggerBase);

  // By default a step at 0 s brings the strike at 2 s and its end at 3 s.
  SETTINGS((E_TrapPrefab, Prefab), (float, WarningTime, 2.0f), (float, ActiveTime, 1.0f))  // s
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Strikes a while after the player has stepped on its plate. Kinds differ in how they are seen.
class GoGimmickTriggerFootTrap : public GoGimmickFootTrapBase {
  COMPONENT(GoGimmickTriggerFootTrap, GoGimmickFootTrapBase)
  SETTINGS((Ptr<Korvane::CollisionEventHandler>, _collider))
 public:
  // An override has to await this one, which adds the damaging part.
  virtual Task<> InitializeAsync(float warningTime, float activeTime);
  void Activate() override;
  void DeActivate() override;

 protected:
  virtual void Ready() = 0;
  virtual void Attack() = 0;
  // Also called by DeActivate in whichever phase the trap is, so it has to lead to rest from any
  // of them.
  virtual void Normal() = 0;

 private:
  Routine Cycle();

  float _warningDuration = 0, _activeDuration = 0;
  Subscription _disposeTrigger;
};

// The animator has to know the triggers by these exact names.
class GoGimmickTriggerFootTrap3D final : public GoGimmickTriggerFootTrap {
  COMPONENT(GoGimmickTriggerFootTrap3D, GoGimmickTriggerFootTrap)
  SETTINGS((Ptr<Animator>, _animator))
 protected:
  void Ready() override { _animator->SetTrigger("Ready"); }
  void Attack() override { _animator->SetTrigger("Attack"); }
  void Normal() override { _animator->SetTrigger("Normal"); }
};

class GoGimmickTriggerFootTrapAnimation final : public GoGimmickTriggerFootTrap {
  COMPONENT(GoGimmickTriggerFootTrapAnimation, GoGimmickTriggerFootTrap)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation), (float, _warningTime, 0.4f))  // where its clip warns
 protected:
  void OnCreated() override;
  // Reaches the warning pose in 0.15 s, then holds it until Attack moves the clip on from the same
  // point.
  void Ready() override { MoveClip(0, _warningTime, 0.15f); }
  void Attack() override { MoveClip(_warningTime, 1, 0.2f); }
  void Normal() override { MoveClip(1, 0, 0.2f); }

 private:
  void MoveClip(float from, float to, float seconds);

  Tween _move;
};

class GoGimmickTriggerFootTrapImage final : public GoGimmickTriggerFootTrap {
  COMPONENT(GoGimmickTriggerFootTrapImage, GoGimmickTriggerFootTrap)
  SETTINGS((Ptr<Object>, _baseImage), (Ptr<Object>, _warningImage), (Ptr<Object>, _activeImage))
 public:
  Task<> InitializeAsync(float warningTime, float activeTime) override;

 protected:
  void Ready() override { ShowOnly(_warningImage); }
  void Attack() override { ShowOnly(_activeImage); }
  void Normal() override { ShowOnly(_baseImage); }

 private:
  void ShowOnly(const Ptr<Object>& image);
};

}  // namespace Korvane

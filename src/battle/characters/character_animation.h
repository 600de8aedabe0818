#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "engine/anim/animator.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterBase;

// All game code moves a character's body through this: it knows the names of the states, flags and triggers
// of the characters' animators, waits for what they play, and passes on the events of their clips.
class CharacterAnimation final : public Component {
  COMPONENT(CharacterAnimation, Component)
  SETTINGS((Ptr<engine::Animator>, _animator))  // its object's own where none is set
  // Called by clips.
  OPERATIONS(OnAnimationAttackEvent, OnAttackEvent, OnAnimationEvent, OnAnimationEffectEvent,
             OnAnimationCameraEffectEvent, OnAnimationEquipEffectEvent, OnAnimationTimeEffectEvent,
             OnAnimationMoveEvent, OnAnimationCharacterComponentEvent, OnAnimationChargeMoveEvent,
             OnDashStart, OnSummonEvent, OnJumpStartEvent, OnMoveEvent, OnPauseEvent, OnPlaySe,
             OnAnimationCameraShakeEvent, OnAnimationCameraSizeEvent, OnAnimationBoundOffFocusEvent)
 public:
  struct BoneEvent {
    AnimationEvent Event;
    Ptr<Object> Bone;  // null where the event names none
  };
  struct EffectEvent {
    std::string Name;
    E_CharacterPosition Position{};
    bool RemoveAfterAnimation = false;
    int EquipKey = 0;  // only for those who wear that equipment; 0 for everyone
    bool OnCamera = false;
  };
  struct TimeEffectEvent {
    std::string Key;
    bool ForThisClip = false;
  };
  struct MoveEvent {
    float Power = 0;
    float Time = 0;
  };
  struct ComponentEvent {
    int Index = 0;
    float Time = 0;
  };
  using StateNames = std::vector<std::string>;

  // ── What the clips say ──
  Subject<Ptr<Object>> OnShootEvent;  // from that bone, or null
  Subject<BoneEvent> OnEvent;
  Subject<EffectEvent> OnEffectEvent;
  Subject<TimeEffectEvent> OnTimeEffectEvent;
  Subject<MoveEvent> OnCharacterMove;
  Subject<> OnChargeMove;
  Subject<ComponentEvent> OnCharacterComponentEvent;
  Subject<> OnDash, OnJumpStart, OnSummon, OnSummonStart, OnMove, OnPause;

  // The character may be null, as for a view in the lobby.
  void Initialize(Object* parent, GoCharacterBase* character);
  Object* Parent() const { return _parent.Get(); }
  Ptr<GoCharacterBase> ParentCharacter;
  Ptr<engine::Animator> Animator() const { return _animator; }
  bool IsExistJumpEvent = false;  // a jump tells when it leaves the ground
  bool IsExistDash = false;

  // ── Flags and numbers of the animator ──
  void Idle() { ClearAnimationValues(); }
  void Run();
  bool IsRunning() const;
  void ChargeRun();
  void Dash(bool on);
  void AttackLoop();
  void Damage(float speed);
  void SetChargeCount(int count);
  void SetIsMoveChargeAttack(bool enable);
  void SetIsOutsideRange(bool isOutsideRange);
  bool GetIsOutsideRange() const;
  void Change_RangeAnimation(bool) {}  // SetIsOutsideRange is enough for all figures so far
  void SetIsSingleAttack(bool isSingleAttack);
  void SetMoveSpeed(float rate);
  float GetMoveSpeed() const;
  void SetAttackSpeed(float rate, int index = 1);
  float GetAttackSpeed() const;
  void SetChargeAttackSpeed(float rate);
  void SetChargeSpeed(int speed);  // the same, in per cent
  void FinishChargeMove();

  void SetUpdateMode(AnimatorUpdate mode) { _animator->update = mode; }
  // Its own speed, and the pace of all who fight on its side, which counts besides.
  void SetAnimationSpeed(float speed);
  void SetPace(float pace);
  // Either holds it still, until both are over.
  void Freeze(bool enable);
  void PauseAnimation();
  void ResumeAnimation();

  // ── One-shot animations; they end when they have been played ──
  Task<> SetTriggerAsync(std::string trigger);  // or when the character runs
  void Attack(std::string trigger) { SetTriggerAsync(std::move(trigger)).Forget(); }
  Task<> AttackAsync(std::string trigger) { return SetTriggerAsync(std::move(trigger)); }
  Task<> DieAsync();
  Task<> ReviveAsync();
  Task<> DrinkAsync();
  Task<> JumpAsync();
  Task<> SummonAsync();
  Task<> SpecialAnimationAsync(int index);
  // Without a time (-1) whoever stuns it also unfreezes it.
  Task<> StunAsync(bool playAnimation, float stunTime);
  // Until one of these states is reached, for 5 seconds at most. A true `cancel` ends it earlier.
  Task<> AwaitStateAsync(StateNames states, std::function<bool()> cancel = {},
                         std::function<void()> onCancel = {});
  bool IsState(const StateNames& states) const;
  bool IsLocomotionAnimation() const;

  // ── Weapons, phases, custom clips ──
  Task<> ChangeCharacterAnimController(E_WeaponType weaponType);
  Task<> SetWeaponAnimation(E_WeaponType weaponType, bool isUnique, bool triggerChangeWeapon);
  Task<> SetWeaponAnimation_Idle(E_WeaponType weaponType);
  void TriggerChangeWeapon();
  // Makes a clip of the animator the one that StartCustomAnimation plays; false for an unknown one.
  bool SetCustomAnimation(const std::string& clipName);
  void StartCustomAnimation();
  void ExitCustomAnimation();
  void SetPhase(int index);

  // ── In the lobby ──
  void LobbyIdle() { LobbyIdleAsync().Forget(); }
  Task<> LobbyIdleAsync() { return SetTriggerAsync("LobbyIdle"); }
  void LobbySpecial1() { SetTriggerAsync("LobbySpecial1").Forget(); }
  void LobbySpecial2() { SetTriggerAsync("LobbySpecial2").Forget(); }
  void LobbySwap();
  void LobbySwap_Trigger();
  Task<> TriggerSwap();  // ends at once

  // ── Clips ── null for none
  Shared<Clip> GetAnimation(std::string_view animationName) const;   // capitals don't matter
  float GetAnimationLength(const std::string& animationName) const;  // 1 for none, with an error
  // With that weapon, or the hero's own, or anybody's. 1 for none.
  float GetWeaponAnimationLength(E_WeaponType weaponType, std::string_view heroName,
                                 const std::string& animationName) const;
  // What is played in place of the default one of that name.
  Shared<Clip> GetAnimationByDefaultName(std::string_view defaultName) const;

  void OnAnimationAttackEvent(const std::string& bone) { OnShootEvent.Publish(GetBone(bone)); }
  void OnAttackEvent(const std::string& bone) { OnAnimationAttackEvent(bone); }
  void OnAnimationEvent(const AnimationEvent& event);
  void OnAnimationEffectEvent(const AnimationEvent& event);
  void OnAnimationCameraEffectEvent(const AnimationEvent& event);
  void OnAnimationEquipEffectEvent(const AnimationEvent& event);
  void OnAnimationTimeEffectEvent(const AnimationEvent& event);
  void OnAnimationMoveEvent(const AnimationEvent& event);
  void OnAnimationCharacterComponentEvent(const AnimationEvent& event);
  void OnAnimationChargeMoveEvent() { OnChargeMove.Publish(); }
  void OnDashStart() { OnDash.Publish(); }
  void OnSummonEvent() { OnSummon.Publish(); }
  void OnJumpStartEvent() { OnJumpStart.Publish(); }
  void OnMoveEvent() { OnMove.Publish(); }
  void OnPauseEvent();
  void OnPlaySe(const AnimationEvent& event);
  void OnAnimationCameraShakeEvent(const AnimationEvent& event);
  void OnAnimationCameraSizeEvent(const AnimationEvent& event);
  void OnAnimationBoundOffFocusEvent(const AnimationEvent& event);

 protected:
  void OnStarted() override { ResetAtStart().Forget(); }

 private:
  bool IsUsable() const { return _animator && _animator->IsActive(); }
  void ClearAnimationValues();
  void SetTrigger(const std::string& key);
  void UpdateSpeed();
  void ClearTriggers();
  Task<> WaitTransition(std::string trigger);
  Task<> ResetAtStart();
  static Task<> ShowBoundOff(float seconds);
  bool IsStateHash(const std::vector<int>& hashes) const;
  Ptr<Object> GetBone(const std::string& bone);

  Ptr<Object> _parent;
  std::map<std::string, Ptr<Object>> _cachedBones;
  std::set<std::string> _triggersForClear;  // set and not yet taken back
  float _animationSpeed = 1, _pace = 1;
  bool _isFreeze = false, _isPaused = false;
  bool _isHeldByClip = false;  // until it is resumed or has a new speed
};

}  // namespace Korvane

/*
 * Turns calls from game code into animator parameters, and the events of clips into messages for
 * whoever subscribes. Initialize comes first, since it finds the animator and looks through its
 * clips for a jump and a dash. One-shot animations first clear the flags and triggers left over,
 * then set their own trigger and hand back a task that waits for the animation. Freeze, pause and
 * the hold set by a clip are kept apart, and one method works out the animator's speed from them.
 * Waits check the animator again as they go on, because it may vanish in the meantime.
 */
#include "battle/characters/character_animation.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "core/effects/wait_for_animator_transition.h"
#include "core/sound/sound_manager.h"
#include "data/characters/units.h"
#include "engine/anim/key_text.h"
#include "engine/core/text.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

REGISTER_COMPONENT(CharacterAnimation);

namespace {

// Null outside a battle, so the camera events of a clip that plays elsewhere do nothing.
BattleCamera* Camera() {
  auto battle = BattleManager::Instance();
  return battle ? battle->Camera.Get() : nullptr;
}

const std::vector<int>& LocomotionHashes() {
  static const std::vector<int> hashes{Animator::Hash("Idle"), Animator::Hash("Run")};
  return hashes;
}

std::vector<int> HashesOf(const CharacterAnimation::StateNames& states) {
  std::vector<int> hashes;
  for (auto& state : states) hashes.push_back(Animator::Hash(state));
  return hashes;
}

}  // namespace

// Calling it again lifts every hold and sets both speed factors back to 1. Without an animator it
// returns early, and the flags and speeds stay as they were.
void CharacterAnimation::Initialize(Object* parent, GoCharacterBase* character) {
  _parent = parent;
  ParentCharacter = character;
  if (!_animator) _animator = Get<engine::Animator>();
  if (!_animator) return;
  _isFreeze = _isPaused = _isHeldByClip = false;
  _animationSpeed = _pace = _animator->speed = 1;
  Shared<Clip> jump;
  IsExistDash = false;
  // Names are compared in lower case. The first clip with "jump" in its name is the one searched
  // for the event. "Luna_Dash" counts as a dash, while "Luna_ChargeDash" and "DefaultDash" don't.
  for (auto& slot : _animator->Graph().Slots) {
    auto name = ToLower(std::string(slot.Clip->Name()));
    auto has = [&](std::string_view part) { return name.find(part) != name.npos; };
    if (!jump && has("jump")) jump = slot.Clip;
    if (has("dash") && !has("chargedash") && !has("default")) IsExistDash = true;
  }
  IsExistJumpEvent = jump && jump->FindEvent("OnJumpStartEvent");
}

// Whatever code has set before the first frame would leave the body in the middle of some movement.
Task<> CharacterAnimation::ResetAtStart() {
  if (!_animator) co_return;
  for (auto& parameter : _animator->Graph().Parameters) {
    if (parameter.Kind == ParameterKind::Trigger)
      _animator->ResetTrigger(parameter.Name);
    else
      _animator->SetFloat(parameter.Name, parameter.Default);
  }
  // The animator may be gone or inactive after this frame, so it is checked again before anything
  // is played.
  co_await NextFrame();
  if (!IsUsable()) co_return;
  _animator->Play(_animator->HasState("DefaultState") ? "DefaultState" : "");
  _animator->Advance(0);
}

// ── Triggers ──

void CharacterAnimation::SetTrigger(const std::string& key) {
  // Remembers the key so that ClearTriggers can take the trigger back if nothing has used it up.
  // Triggers set directly on the animator, such as "Dead" or "ChangePhase", are not remembered and
  // outlast a clearing.
  if (!IsUsable()) return;
  _animator->SetTrigger(key);
  _triggersForClear.insert(key);
}

void CharacterAnimation::ClearTriggers() {
  for (auto& trigger : std::exchange(_triggersForClear, {})) _animator->ResetTrigger(trigger);
}

// Goes before nearly every new movement, so whatever is to stay set must be set after it. On an
// inactive animator it does nothing, and the remembered triggers wait for the next call.
void CharacterAnimation::ClearAnimationValues() {
  if (!IsUsable()) return;
  _animator->SetBool("IsRun", false);
  _animator->SetBool("AttackLoop", false);
  Dash(false);
  ClearTriggers();
}

Task<> CharacterAnimation::WaitTransition(std::string trigger) {
  return WaitForAnimatorTransition(_animator, 0, true, std::move(trigger));
}

// ── Flags and numbers ──

void CharacterAnimation::Run() {
  _animator->SetBool("IsRun", true);
  // A one-shot trigger still pending would otherwise break into the run. SetTriggerAsync sees the
  // flag and stops waiting for the trigger lost here.
  ClearTriggers();
}

bool CharacterAnimation::IsRunning() const { return _animator && _animator->GetBool("IsRun"); }

void CharacterAnimation::ChargeRun() {
  _animator->SetBool("IsChargeRun", true);
  ClearTriggers();
}

void CharacterAnimation::Dash(bool on) {
  // IsExistDash becomes true only in Initialize, once an animator with a dash clip is found, so
  // other bodies ignore the call.
  if (IsExistDash) _animator->SetBool("Dash", on);
}

void CharacterAnimation::AttackLoop() {
  // Must come before the flag is set, because it switches AttackLoop off as well.
  ClearAnimationValues();
  _animator->SetBool("AttackLoop", true);
}

void CharacterAnimation::Damage(float speed) {
  ClearAnimationValues();
  _animator->SetFloat("DamageSpeed", speed);
  SetTrigger("Damage");
}

void CharacterAnimation::SetChargeCount(int count) { _animator->SetInt("ChargeCount", count); }
void CharacterAnimation::SetIsMoveChargeAttack(bool enable) {
  _animator->SetBool("IsMoveChargeAttack", enable);
}
void CharacterAnimation::SetIsOutsideRange(bool isOutsideRange) {
  _animator->SetBool("IsOutsideRange", isOutsideRange);
}
bool CharacterAnimation::GetIsOutsideRange() const { return _animator->GetBool("IsOutsideRange"); }
void CharacterAnimation::SetIsSingleAttack(bool isSingleAttack) {
  _animator->SetBool("IsSingleAttack", isSingleAttack);
}
void CharacterAnimation::SetMoveSpeed(float rate) { _animator->SetFloat("MoveSpeed", rate); }
float CharacterAnimation::GetMoveSpeed() const { return _animator->GetFloat("MoveSpeed"); }

void CharacterAnimation::SetAttackSpeed(float rate, int index) {
  // The first speed has no number: index 1 sets "AttackSpeed", index 2 sets "AttackSpeed2".
  _animator->SetFloat(index == 1 ? "AttackSpeed" : fmt::format("AttackSpeed{}", index), rate);
}
float CharacterAnimation::GetAttackSpeed() const { return _animator->GetFloat("AttackSpeed"); }
void CharacterAnimation::SetChargeAttackSpeed(float rate) { _animator->SetFloat("ChargeAttackSpeed", rate); }

void CharacterAnimation::SetChargeSpeed(int speed) {
  // Converted before dividing, so that 150 gives 1.5; whole numbers would give 1.
  float rate = static_cast<float>(speed) / 100;
  SetChargeAttackSpeed(rate);
  LogTrace("Charge Speed : {} => chargeAttackRate {}", speed, rate);
}

// A plain graph has one clip for rush and strike, which a trigger would cut short.
void CharacterAnimation::FinishChargeMove() {
  if (!_animator->Graph().IsPlain) _animator->SetTrigger("ChargeMoveFinished");
}

// A new speed also ends the hold of a clip, but neither a freeze nor a pause.
void CharacterAnimation::SetAnimationSpeed(float speed) {
  _animationSpeed = speed;
  _isHeldByClip = false;
  UpdateSpeed();
}

void CharacterAnimation::SetPace(float pace) {
  _pace = pace;
  UpdateSpeed();
}

void CharacterAnimation::Freeze(bool enable) {
  _isFreeze = enable;
  UpdateSpeed();
}

void CharacterAnimation::PauseAnimation() {
  _isPaused = true;
  UpdateSpeed();
}

// Ends the pause and the hold of a clip together. A freeze stays until Freeze(false).
void CharacterAnimation::ResumeAnimation() {
  _isPaused = _isHeldByClip = false;
  UpdateSpeed();
}

void CharacterAnimation::UpdateSpeed() {
  // Any one of the three holds is enough to stop the animator. The factors themselves are kept, so
  // the old speed returns with the end of the last hold: 1.5 at a pace of 0.5 gives 0.75.
  if (_animator) _animator->speed = _isFreeze || _isPaused || _isHeldByClip ? 0 : _animationSpeed * _pace;
}

// ── One-shot animations ──

Task<> CharacterAnimation::SetTriggerAsync(std::string trigger) {
  if (!_animator) co_return;
  // Has to precede the trigger, which it would take back otherwise. It also lowers IsRun, which
  // would end the wait below at once.
  ClearAnimationValues();
  SetTrigger(trigger);
  auto played = WaitTransition(trigger);
  // Run takes the trigger back, so the transition may never come; whoever waits is released by the
  // flag instead.
  co_await Until([&] { return played.Done() || IsRunning(); });
}

// A clip may hold him in his last pose, but nothing that he did before.
Task<> CharacterAnimation::DieAsync() {
  if (!_animator) co_return;
  ClearAnimationValues();
  // Sets the same speed again just to drop an earlier hold by a clip. Left in place, that hold
  // would keep the body still and pass both waits below as if the death had been played.
  SetAnimationSpeed(_animationSpeed);
  _animator->SetTrigger("Dead");
  auto played = WaitTransition("Dead");
  co_await Until([&] { return played.Done() || _isHeldByClip; });
  int dead = engine::Animator::Hash("Dead");
  float waited = 0;
  // The transition alone isn't the end: this waits until the state "Dead" has played through once,
  // which is a normalized time of 1. A hold by the clip ends it sooner, and after 3 seconds it
  // gives up, so that a graph without such a state can't block the caller.
  co_await Until([&] {
    waited += Time::Delta();
    if (!_animator || _isHeldByClip || waited > 3) return true;
    auto state = _animator->CurrentState();
    return state.NameHash == dead && state.NormalizedTime >= 1;
  });
}

Task<> CharacterAnimation::ReviveAsync() {
  // Gives back a finished task, so the caller goes straight on when there is nothing to play.
  if (!_animator) return Task<>::FromResult();
  ClearAnimationValues();
  _animator->SetTrigger("Revive");
  return WaitTransition("Revive");
}

Task<> CharacterAnimation::DrinkAsync() {
  if (!_animator) return Task<>::FromResult();
  ClearAnimationValues();
  _animator->SetTrigger("Drink");
  return WaitTransition("Drink");
}

Task<> CharacterAnimation::JumpAsync() {
  ClearAnimationValues();
  SetTrigger("Jump");
  return WaitTransition("Jump");
}

Task<> CharacterAnimation::SummonAsync() {
  ClearAnimationValues();
  SetTrigger("Summon");
  // Tells of the start from code; OnSummon follows only when the clip reaches its own event.
  OnSummonStart.Publish();
  return WaitTransition("Summon");
}

Task<> CharacterAnimation::SpecialAnimationAsync(int index) {
  auto trigger = fmt::format("Special{}", index);
  ClearAnimationValues();
  SetTrigger(trigger);
  return WaitTransition(trigger);
}

// Doesn't freeze anything itself. With a time it lifts the freeze at the end, even if no animation
// was asked for.
Task<> CharacterAnimation::StunAsync(bool playAnimation, float stunTime) {
  ClearAnimationValues();
  if (playAnimation && _animator) _animator->Play("Damage");
  if (stunTime == -1) co_return;
  float stunned = 0;
  co_await Until([&] { return !_animator || (stunned += Time::Delta()) > stunTime; });
  Freeze(false);
}

// During a blend both the state being left and the one being entered count. From "Run" into an
// attack, IsLocomotionAnimation thus stays true until the blend is over, and it is true again as
// soon as the blend back begins. NcTimeOut relies on it to tell whether an attack is still going
// on.
bool CharacterAnimation::IsStateHash(const std::vector<int>& hashes) const {
  if (!_animator) return false;
  auto is = [&](const AnimatorStateInfo& state) {
    return state.NameHash != 0 && std::ranges::find(hashes, state.NameHash) != hashes.end();
  };
  return is(_animator->NextState()) || is(_animator->CurrentState());
}

bool CharacterAnimation::IsState(const StateNames& states) const { return IsStateHash(HashesOf(states)); }
bool CharacterAnimation::IsLocomotionAnimation() const { return IsStateHash(LocomotionHashes()); }

Task<> CharacterAnimation::AwaitStateAsync(StateNames states, std::function<bool()> cancel,
                                           std::function<void()> onCancel) {
  auto hashes = HashesOf(states);
  float waited = 0;
  co_await Until([&] {
    // Looked at before the state, so a cancel wins if both happen in the same frame. onCancel is
    // not called when the time runs out.
    if (cancel && cancel()) {
      if (onCancel) onCancel();
      return true;
    }
    // While the game stands still at scale 0, real time counts instead, so the limit of 5 seconds
    // still runs out.
    waited += Time::Scale() > 0 ? Time::Delta() : Time::UnscaledDelta();
    if (waited <= 5) return !_animator || IsStateHash(hashes);
    std::string names;
    for (auto& state : states) names += state + ", ";
    LogError("exception wait {}", names);
    // The caller goes on as if the state had been reached; only the log tells the difference.
    return true;
  });
}

// ── Weapons, phases, custom clips ──

Task<> CharacterAnimation::ChangeCharacterAnimController(E_WeaponType weaponType) {
  if (weaponType == E_WeaponType::Default || !_animator) co_return;
  // "Luna_Cnt" or "Luna_Cnt_Gun" → "Luna_Cnt_Sword".
  std::string name(_animator->Graph().Name());
  if (name.empty()) co_return;
  // Without an underscore the whole name is kept, so "Luna" becomes "Luna_Cnt". A weapon type
  // without a name leaves it at that.
  name = name.substr(0, name.find('_')) + "_Cnt";
  if (auto weapon = EnumName(weaponType); !weapon.empty()) name += fmt::format("_{}", weapon);
  auto graph = co_await AssetServices::Loader->LoadAsync<AnimatorGraph>("PlayerAnimator/" + name);
  // Loading takes time, so the animator is checked again. If no graph was found, the old one
  // stays.
  if (graph && _animator) _animator->SetGraph(graph);
}

Task<> CharacterAnimation::SetWeaponAnimation(E_WeaponType weaponType, bool isUnique,
                                              bool triggerChangeWeapon) {
  // The graph is exchanged first, so that the parameters below are set on the new one.
  co_await ChangeCharacterAnimController(weaponType);
  if (!_animator) co_return;
  int weapon = static_cast<int>(weaponType);
  // Compares with the weapon held so far, so it must stand before the line that overwrites it.
  if (triggerChangeWeapon && _animator->GetInt("Weapon") != weapon) TriggerChangeWeapon();
  _animator->SetInt("Weapon", weapon);
  _animator->SetBool("IsWeaponUnique", isUnique);
}

Task<> CharacterAnimation::SetWeaponAnimation_Idle(E_WeaponType weaponType) {
  co_await ChangeCharacterAnimController(weaponType);
  if (!_animator) co_return;
  _animator->SetInt("Weapon", static_cast<int>(weaponType));
  _animator->SetTrigger("LobbyIdle");
}

void CharacterAnimation::TriggerChangeWeapon() { _animator->SetTrigger("ChangeWeapon"); }

bool CharacterAnimation::SetCustomAnimation(const std::string& clipName) {
  auto clip = GetAnimationByDefaultName(clipName);
  if (!clip || !GetAnimationByDefaultName("DefaultCustom")) return false;
  // The clip is exchanged in a copy, which leaves the graph in use untouched until SetGraph puts
  // the copy in its place.
  auto graph = std::make_shared<AnimatorGraph>(_animator->Graph());
  if (graph->IsPlain) graph->AddPlainTrigger("Custom");
  graph->Replace(graph->IsPlain ? "Custom" : "DefaultCustom", clip);
  _animator->SetGraph(graph);
  return true;
}

void CharacterAnimation::StartCustomAnimation() {
  // ExitCustomAnimation leaves this flag up, and it would still be up when the next custom clip
  // starts.
  _animator->SetBool("CustomExit", false);
  SetTrigger("Custom");
}
void CharacterAnimation::ExitCustomAnimation() { _animator->SetBool("CustomExit", true); }

void CharacterAnimation::SetPhase(int index) {
  // Returns before anything is cleared, so asking for the present phase doesn't disturb what is
  // playing.
  if (index == _animator->GetInt("Phase")) {
    LogTrace("Already in phase {}", index);
    return;
  }
  ClearAnimationValues();
  if (!_animator->Graph().HasParameter("Phase")) {
    LogError("{}Phase not found : {}", _parent ? _parent->Name() : "", Host().Name());
    return;
  }
  _animator->SetInt("Phase", index);
  _animator->SetTrigger("ChangePhase");
}

void CharacterAnimation::LobbySwap() {
  _animator->SetBool("LobbySwap", true);
  ClearTriggers();
}
void CharacterAnimation::LobbySwap_Trigger() { _animator->SetTrigger("LobbySwap"); }
Task<> CharacterAnimation::TriggerSwap() {
  LobbySwap_Trigger();
  return Task<>::FromResult();
}

// ── Clips ── a body without art has them all, but no default ones

Shared<Clip> CharacterAnimation::GetAnimation(std::string_view animationName) const {
  if (!_animator) return nullptr;
  if (_animator->Graph().IsPlain)
    return animationName.starts_with("Default") ? nullptr : Clip::StandIn(std::string(animationName));
  auto name = ToLower(std::string(animationName));
  for (auto& slot : _animator->Graph().Slots)
    if (ToLower(std::string(slot.Clip->Name())) == name) return slot.Clip;
  return nullptr;
}

float CharacterAnimation::GetAnimationLength(const std::string& animationName) const {
  if (auto clip = GetAnimation(animationName)) return clip->Length;
  LogError("{} => Animation not found : {}", _parent ? _parent->Name() : "", animationName);
  return 1;
}

float CharacterAnimation::GetWeaponAnimationLength(E_WeaponType weaponType, std::string_view heroName,
                                                   const std::string& animationName) const {
  auto ofWeapon = std::string(EnumName(weaponType)) + animationName;
  // From the most special to the most general: for a sword, "Luna" and "Attack" these are
  // "SwordAttack", "Luna_Base_Attack" and "Attack". The first one found decides.
  for (auto& name : {ofWeapon, fmt::format("{}_Base_{}", heroName, animationName), animationName})
    if (auto clip = GetAnimation(name)) return clip->Length;
  LogWarning("Animation not found : {}", ofWeapon);
  return 1;
}

Shared<Clip> CharacterAnimation::GetAnimationByDefaultName(std::string_view defaultName) const {
  if (!_animator) return nullptr;
  if (_animator->Graph().IsPlain) {
    if (defaultName.starts_with("Default")) defaultName.remove_prefix(7);
    return Clip::StandIn(std::string(defaultName));
  }
  for (auto& slot : _animator->Graph().Slots)
    if (slot.Name == defaultName) return slot.Clip;
  return nullptr;
}

// ── What clips say ──

Ptr<Object> CharacterAnimation::GetBone(const std::string& bone) {
  if (bone.empty()) return nullptr;
  // Each name is searched for once. A bone that isn't found is stored as the host object, so
  // effects still have a place to appear and the error is logged only the first time.
  auto [cached, isNew] = _cachedBones.try_emplace(bone);
  if (isNew) {
    cached->second = Host().Find(bone);
    if (!cached->second) {
      LogError("Bone not found : {}", bone);
      cached->second = Host();
    }
  }
  return cached->second;
}

void CharacterAnimation::OnAnimationEvent(const AnimationEvent& event) {
  OnEvent.Publish({event, GetBone(event.Text)});
}

void CharacterAnimation::OnAnimationEffectEvent(const AnimationEvent& event) {
  OnEffectEvent.Publish({.Name = event.Text,
                         .Position = static_cast<E_CharacterPosition>(event.Int),
                         .RemoveAfterAnimation = event.Float > 0});
}

void CharacterAnimation::OnAnimationCameraEffectEvent(const AnimationEvent& event) {
  OnEffectEvent.Publish({.Name = event.Text, .RemoveAfterAnimation = event.Float > 0, .OnCamera = true});
}

// Int already holds the position, so the key of the equipment travels in Float and is cut to a
// whole number.
void CharacterAnimation::OnAnimationEquipEffectEvent(const AnimationEvent& event) {
  OnEffectEvent.Publish({.Name = event.Text,
                         .Position = static_cast<E_CharacterPosition>(event.Int),
                         .EquipKey = MathfExt::TruncateToInt(event.Float)});
}

void CharacterAnimation::OnAnimationTimeEffectEvent(const AnimationEvent& event) {
  OnTimeEffectEvent.Publish({event.Text, event.Int > 0});
}

void CharacterAnimation::OnAnimationMoveEvent(const AnimationEvent& event) {
  OnCharacterMove.Publish({ConvertIntToRate(event.Int), event.Float});
}

void CharacterAnimation::OnAnimationCharacterComponentEvent(const AnimationEvent& event) {
  OnCharacterComponentEvent.Publish({event.Int, event.Float});
}

void CharacterAnimation::OnPauseEvent() {
  _isHeldByClip = true;
  // The body stands still before subscribers hear of it, so one that resumes it in answer isn't
  // overruled afterwards.
  UpdateSpeed();
  OnPause.Publish();
}

void CharacterAnimation::OnPlaySe(const AnimationEvent& event) {
  if (event.Text.empty())
    LogError("Animation Event : OnPlaySe => empty se file name");
  else
    SoundManager::Instance().PlaySe(event.Text);
}

void CharacterAnimation::OnAnimationCameraShakeEvent(const AnimationEvent& event) {
  if (auto* camera = Camera()) camera->Shake(event.Float, static_cast<float>(event.Int));
}

// With Int other than 0 the view goes to the size in Float, with 0 back to the battle's usual
// size. Text may hold the blend time; if it is empty the change is immediate.
void CharacterAnimation::OnAnimationCameraSizeEvent(const AnimationEvent& event) {
  auto* camera = Camera();
  if (!camera) return;
  float blendTime = 0;
  if (!event.Text.empty()) ReadNumber(event.Text, blendTime);
  // Needs no check, since Camera gives a camera only while there is a battle manager.
  float usual = BattleManager::Instance()->CameraSize;
  camera->SetMainOrthoSize(event.Int != 0 ? event.Float : usual, blendTime);
  if (event.Int == 0 || !ParentCharacter) return;
  // Who dies doesn't get as far as the event that would end it.
  ParentCharacter->OnDieBefore.AsStream()
      .First()
      .Subscribe([view = Ptr(camera), usual, blendTime](auto&) {
        // The camera may be gone by the time the character dies.
        if (view) view->SetMainOrthoSize(usual, blendTime);
      })
      .AddTo(ParentCharacter->Life());
}

void CharacterAnimation::OnAnimationBoundOffFocusEvent(const AnimationEvent& event) {
  // Unless Int is 1, the camera returns with the end of the event's state at the latest.
  float rest = event.StateSpeed != 0 ? (event.StateLength - event.Time) / event.StateSpeed : event.Float;
  ShowBoundOff(event.Int == 1 ? event.Float : std::min(rest, event.Float)).Forget();
}

// Static and without any tie to the character, so the camera is switched back even if the
// character disappears during the delay.
Task<> CharacterAnimation::ShowBoundOff(float seconds) {
  Ptr<BattleCamera> camera = Camera();
  if (!camera) co_return;
  camera->BoundOffCameraOn();
  co_await Delay(seconds);
  if (camera) camera->BoundOffCameraOff();
}

}  // namespace Korvane

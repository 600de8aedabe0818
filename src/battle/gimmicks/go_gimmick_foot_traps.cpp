/*
 * Runs floor spikes that warn, strike and rest, either on a timer or after the player steps on a
 * plate. Creators load a prefab and await its initialisation, which hangs a hidden damaging object
 * under it through AddTrap. Activate then starts or arms a Cycle routine that switches that object
 * with ShowTrap and changes the looks alongside. DeActivate can cut in at any phase, also when the
 * game ends, so it stops the routine before it puts the trap back to rest.
 */
#include "battle/gimmicks/go_gimmick_foot_traps.h"

#include "battle/gimmicks/go_trap_ground.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "battle/rules/collision_event_handler.h"
#include "common/sound/sound_extension.h"

namespace Korvane {

REGISTER_COMPONENT(GoGimmickFootTrapBase);
REGISTER_COMPONENT(GimmickCreatorFootTrapAutoTimer);
REGISTER_COMPONENT(GoGimmickFootTrapAutoTimer);
REGISTER_COMPONENT(GimmickCreatorTriggerFootTrap);
REGISTER_COMPONENT(GoGimmickTriggerFootTrap);
REGISTER_COMPONENT(GoGimmickTriggerFootTrap3D);
REGISTER_COMPONENT(GoGimmickTriggerFootTrapAnimation);
REGISTER_COMPONENT(GoGimmickTriggerFootTrapImage);

namespace {

// Null entries are skipped, so a null `shown` hides whatever pictures there are.
void ShowOneOf(std::initializer_list<Ptr<Object>> images, const Ptr<Object>& shown) {
  for (auto& image : images)
    if (image) image->SetActive(image == shown);
}

}  // namespace

Task<> GoGimmickFootTrapBase::AddTrap() {
  auto original = co_await BattleManager::Instance()->PrefabCache->NeedAsync("Prefabs/GroundTrapInvisible");
  auto& object = Instantiate(*original, &Host());
  object.SetLocalPosition({0, 0, 0});
  _trap = object.GetOrAdd<GoTrapGround>();
  _trap->Initialize(DamageTable(), E_DamageType::GroundTrap);
  object.SetActive(false);
  // Behind the result it would still be heard.
  BattleManager::Instance()->OnGameEnd.Subscribe([this] { DeActivate(); }).AddTo(*this);
}

void GoGimmickFootTrapBase::ShowTrap(bool on) {
  if (on) SoundExtension::Play(E_Se::Trap_Spike);
  if (_trap) _trap->Host().SetActive(on);
}

// ── By the clock ──

Task<Ptr<GoGimmickBase>> GimmickCreatorFootTrapAutoTimer::CreateGimmick(Ptr<Tilemap>) {
  // The enumerator's name is the end of the asset path, so renaming one needs the prefab renamed
  // too.
  auto trap = co_await Make<GoGimmickFootTrapAutoTimer>("Prefabs/FootTrap/" + std::string(EnumName(Prefab)));
  co_await trap->InitializeAsync(StartDelay, WarningTime, ActiveTime, DeActiveTime);
  co_return trap;
}

Task<> GoGimmickFootTrapAutoTimer::InitializeAsync(float startDelay, float warningTime, float activeTime,
                                                   float deactivationTime) {
  _startDelay = startDelay;
  _warningTime = warningTime;
  _activeTime = activeTime;
  _deactiveTime = deactivationTime;
  if (_animation) {
    // Held at speed 0, the clip stands where SetNormalizedTime puts it, so Show can drive it by
    // tween.
    _animation->SetSpeed(0);
    _animation->SetNormalizedTime(0);
  }
  return AddTrap();
}

void GoGimmickFootTrapAutoTimer::Activate() {
  // Activating again restarts from the start delay instead of running two cycles side by side.
  StopRoutines();
  ShowTrap(false);
  Start(Cycle()).Forget();
}

Routine GoGimmickFootTrapAutoTimer::Cycle() {
  // Taken off the strike: an active time of 1 hurts for 0.4 s, and one of 0.6 or less for a single
  // physics step. With the default times a round lasts about 1 + 0.4 + 1 s.
  constexpr float collisionOnTimeOffset = 0.6f;
  auto wait = [](float seconds) { return BattleTime::Delay(E_Team::Neutral, seconds); };
  co_await wait(_startDelay);
  while (true) {
    Show(State::Ready);
    co_await wait(_warningTime);
    ShowTrap(true);
    Show(State::Attack);
    // Without a physics step in between it would hurt nobody.
    co_await wait(std::max(_activeTime - collisionOnTimeOffset, Time::StepLength()));
    ShowTrap(false);
    Show(State::Normal);
    co_await wait(_deactiveTime);
    // Times of 0 must not hold the frame up.
    co_await NextFrame();
  }
}

void GoGimmickFootTrapAutoTimer::Show(State state) {
  if (!IsAnimationActive()) {
    ShowOneOf({_baseImage, _warningImage, _activeImage}, state == State::Ready    ? _warningImage
                                                         : state == State::Attack ? _activeImage
                                                                                  : _baseImage);
    return;
  }
  struct Move {
    float from, to, seconds;
  };
  // Each move begins where the one before it ends: 0 to 0.4, to 1, and back to 0.
  auto move = state == State::Ready    ? Move{0, 0.4f, 0.1f}
              : state == State::Attack ? Move{0.4f, 1, 0.4f}
                                       : Move{1, 0, 0.2f};
  // Two tweens would write the same clip time against each other.
  _currentTweener.Kill();
  _currentTweener = Tween::Value(*this, move.from, move.to, move.seconds,
                                 [this](float time) { _animation->SetNormalizedTime(time); });
}

void GoGimmickFootTrapAutoTimer::DeActivate() {
  GoGimmickBase::DeActivate();
  StopRoutines();
  // Brings back the resting picture. With a clip it starts a tween instead, which is killed at
  // once so that the clip can jump to 0.
  Show(State::Normal);
  _currentTweener.Kill();
  if (IsAnimationActive()) _animation->SetNormalizedTime(0);
  ShowTrap(false);
}

// ── Under a foot ──

Task<Ptr<GoGimmickBase>> GimmickCreatorTriggerFootTrap::CreateGimmick(Ptr<Tilemap>) {
  auto trap = co_await Make<GoGimmickTriggerFootTrap>("Prefabs/FootTrap/" + std::string(EnumName(Prefab)));
  co_await trap->InitializeAsync(WarningTime, ActiveTime);
  co_return trap;
}

Task<> GoGimmickTriggerFootTrap::InitializeAsync(float warningTime, float activeTime) {
  _warningDuration = warningTime;
  _activeDuration = activeTime;
  return AddTrap();
}

void GoGimmickTriggerFootTrap::Activate() {
  // Replaced, not added to, so that one step starts one cycle even after repeated activation.
  _disposeTrigger.Dispose();
  _disposeTrigger = _collider->OnEnterTrigger.Subscribe([this](const Ptr<engine::Collider>& other) {
    if (other->Host().Tag() != Tag::Player) return;
    StopRoutines();
    Start(Cycle()).Forget();
  });
  _disposeTrigger.AddTo(*this);
  _collider->Activate();
}

Routine GoGimmickTriggerFootTrap::Cycle() {
  // Off for the whole round, so further steps cannot restart the warning. With the default times
  // it listens again 3 s after the step.
  _collider->Deactivate();
  Ready();
  co_await Delay(_warningDuration);
  Attack();
  ShowTrap(true);
  co_await Delay(_activeDuration);
  ShowTrap(false);
  Normal();
  _collider->Activate();
}

void GoGimmickTriggerFootTrap::DeActivate() {
  GoGimmickBase::DeActivate();
  _disposeTrigger.Dispose();
  // Ahead of the plate's Deactivate, because a cycle left running would turn the plate on again at
  // its end.
  StopRoutines();
  ShowTrap(false);
  _collider->Deactivate();
  Normal();
}

void GoGimmickTriggerFootTrapAnimation::OnCreated() {
  GoGimmickTriggerFootTrap::OnCreated();
  if (_animation) _animation->SetSpeed(0);
}

void GoGimmickTriggerFootTrapAnimation::MoveClip(float from, float to, float seconds) {
  _move.Kill();  // the way back to rest would outlast the next warning's
  _move = Tween::Value(*this, from, to, seconds, [this](float time) { _animation->SetNormalizedTime(time); });
}

Task<> GoGimmickTriggerFootTrapImage::InitializeAsync(float warningTime, float activeTime) {
  co_await GoGimmickTriggerFootTrap::InitializeAsync(warningTime, activeTime);
  // Hides the warning and strike pictures before the first activation, whatever the prefab shows.
  Normal();
}

void GoGimmickTriggerFootTrapImage::ShowOnly(const Ptr<Object>& image) {
  ShowOneOf({_baseImage, _warningImage, _activeImage}, image);
}

}  // namespace Korvane

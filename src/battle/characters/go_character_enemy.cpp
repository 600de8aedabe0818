/*
 * Prepares an enemy for each life and looks after its sounds, glow, gauges and small timers while
 * it fights. InitializeAsync is the backbone: it ends the previous life, resets the state, lets
 * the base class build the character, and then adds indicator, damage parameters, subscriptions,
 * shield and special skills in an order where later steps use what earlier ones made. The
 * subscriptions made here are tied to Life(), so they go with the life that made them. OnUpdate
 * then picks the target each frame and counts down the timers.
 */
#include "battle/characters/go_character_enemy.h"

#include "battle/characters/character_components.h"
#include "battle/characters/enemy_special_skill_handler.h"
#include "battle/characters/go_character_hero.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/shield_gauge_bar.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/field_indicator.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "core/effects/look_at_target_for_character.h"
#include "core/sound/sound_manager.h"
#include "data/run/data_world.h"
#include "master/config_masters.h"

namespace Korvane {

REGISTER_COMPONENT(GoCharacterEnemy);

GoCharacterEnemy::GoCharacterEnemy() { _myTeam = E_Team::Enemy; }
GoCharacterEnemy::~GoCharacterEnemy() = default;

// ── Setting up ──

void GoCharacterEnemy::FirstSetting() {
  GoCharacterBase::FirstSetting();
  _customLookAtHeadTransform = Get<LookAtTargetForCharacter>();
  // Target and time are asked for through callbacks, because OnUpdate sets the target again and
  // again. With no target the head gets null.
  if (_customLookAtHeadTransform)
    _customLookAtHeadTransform->Initialize(
        [this]() -> Ptr<Object> { return Target() ? &Target()->Host() : nullptr; },
        [] { return BattleTime::GetDeltaTime(E_Team::Enemy); });
  _shakeTweener.Kill();
  // Read after the shake is killed: this is the resting place to which ResetFight returns the
  // model.
  _characterModelingLocalPosition = CharacterModeling->LocalPosition();
}

void GoCharacterEnemy::ResetFight() {
  _disposeAI.Clear();
  _disposeShield.Clear();
  // Assigning a fresh EnemyState resets that whole base part at once, including the list of
  // special skill handlers. A new field that must start afresh in each life belongs in that
  // struct; fields of GoCharacterEnemy itself keep their values here.
  static_cast<EnemyState&>(*this) = EnemyState();
  // The last shake may have been broken off.
  _shakeTweener.Kill();
  if (CharacterModeling) CharacterModeling->SetLocalPosition(_characterModelingLocalPosition);
}

// The body is measured at its template's radius; afterwards most enemies get the same small one.
void GoCharacterEnemy::PrepareCollider(bool afterBase) {
  auto* capsule = Get<CapsuleCollider>();
  if (!capsule) return;
  // Stored only the first time. On a later life the capsule may still have the small radius, which
  // would otherwise be taken for the template's own.
  if (!_ownColliderRadius) _ownColliderRadius = capsule->radius;
  // A template radius of 1.2 is 1.2 while the base class initializes and then, for example, 0.4.
  // With UseCustomCollider it stays 1.2 throughout.
  capsule->radius = afterBase && !_cachedDataEnemy->UseCustomCollider()
                        ? GlobalConfigMaster::GetFloat("EnemyColliderRadius", 0.4f)
                        : *_ownColliderRadius;
}

Task<> GoCharacterEnemy::InitializeAsync(Shared<DataCharacter> dataCharacter,
                                         std::shared_ptr<MissileManager> missileManager) {
  // The data must be a DataCharacterEnemy: for anything else the cast gives null, and the steps
  // below read it without asking. It is set before the base class runs because overrides such as
  // GetElementType depend on it.
  _cachedDataEnemy = std::dynamic_pointer_cast<DataCharacterEnemy>(dataCharacter);
  // The old life ends before the reset, so whatever its last callbacks write into the per-life
  // fields is wiped.
  EndLife();
  ResetFight();
  PrepareCollider(false);
  co_await GoCharacterBase::InitializeAsync(dataCharacter, std::move(missileManager));
  PrepareCollider(true);
  CreateEnemyIndicator();
  ResetAnimation();
  _treeOwner = GetOrAdd<BehaviourTreeOwner>();
  // StartAIAsync returns at once if the owner is already running, so a tree left over from before
  // would keep the new one from starting.
  _treeOwner->StopBehaviour();
  _isGimmick = IsMonsterType(E_MonsterType::Gimmick);
  _targetMark = Host().Find("Targeting");
  DisableTargetMark();
  // Must come before WatchLife and ArmBodyParts, which use both parameters or hand them on.
  CreateDamageParams();
  WatchLife();
  ShieldHp = std::make_shared<Korvane::ShieldHp>(*this);
  co_await CreateShieldAsync(_cachedDataEnemy->ShieldHp,
                             static_cast<float>(_cachedDataEnemy->ShieldRegenSpeed),
                             static_cast<float>(_cachedDataEnemy->Master->ShieldRegenWaitTime));
  for (auto& skill : _cachedDataEnemy->SpecialSkills)
    if (auto handler = EnemySpecialSkillHandler::Execute(skill, *this))
      _specialSkillHandlers.push_back(handler);
  // The renderers may still hold the glow of an earlier life, so it goes to 0 before any blinking
  // begins.
  SetEffectColor(0);
  if (_cachedDataEnemy->IsReinforce) StartBlinking();
  ArmBodyParts();
  HideHpBar(false);
  SetAngle(static_cast<float>(_cachedDataEnemy->Master->FakeAngle));
  PrepareMoveSound();
}

void GoCharacterEnemy::CreateEnemyIndicator() {
  if (!BattleManager::Instance()) return;
  _indicator = GetOrAdd<FieldIndicator>();
  _indicator->Initialize("EnemyIndicator", 0.02f, 0.04f);
  _indicator->Activate(true);
  // However it goes.
  Subscription::FromAction([indicator = _indicator] {
    // The component may be gone before the life ends, hence the captured pointer and the test.
    if (indicator) indicator->RemoveIndicator();
  }).AddTo(Life());
}

void GoCharacterEnemy::CreateDamageParams() {
  auto make = [this](E_DamageType type) {
    auto param = std::make_shared<DamageParameter>(type, _cachedDataEnemy->Atk(), &Host());
    // The penalties are read once, here. Later changes to the attack value arrive through
    // WatchLife, but the penalty rate stays as it was when the life began.
    param->AttackRate += GetDamageUpPenaltyRate();
    if (IsBoss()) param->AddDamageType(E_DamageType::Boss);
    return param;
  };
  // Missiles have elements of their own.
  _damageParamForShoot = make(E_DamageType::Missile);
  _damageParamForBody = make(E_DamageType::BodyAttack);
  _damageParamForBody->ElementType = _cachedDataEnemy->ElementType;
  _cachedDataEnemy->IgnoreInstantKill = IsBoss();
}

float GoCharacterEnemy::GetDamageUpPenaltyRate() const {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->DataWorld) return 0;
  float rate = 0;
  for (auto& penalty : battle->DataWorld->StagePenalties()) {
    if (penalty->PenaltyType != E_StagePenaltyType::DamageUpMonsterType) continue;
    auto& target = penalty->Master->ParamString;
    // Matching penalties add up: for a boss, 0.1 for "All" and 0.2 for its own grade make 0.3,
    // while one for another grade adds nothing.
    if (target == "All" || target == EnumName(_cachedDataEnemy->Grade))
      rate += ConvertIntToRate(penalty->Value);
  }
  return rate;
}

void GoCharacterEnemy::ArmBodyParts() {
  // All parts share one parameter, so a single attack update reaches them all. The test is a
  // callback and sees the state at the moment it is asked, so a body that has begun to die no
  // longer picks targets.
  for (auto* part : Host().GetAllInChildren<GoCollisionAttacker>(true))
    part->Initialize(_damageParamForBody, 0,
                     [this](engine::Tag tag) { return !IsInDieProcess() && IsTargetTag(tag); });
}

void GoCharacterEnemy::WatchLife() {
  // The two parameters are changed in place rather than replaced, so whoever shares them sees the
  // new attack.
  _characterStatus->OnUpdateAttack
      .Subscribe([this](int attack) {
        _damageParamForShoot->UpdateAttack(attack);
        _damageParamForBody->UpdateAttack(attack);
      })
      .AddTo(Life());
  OnDamage
      .Subscribe([this](const std::shared_ptr<DamageInfo>& damage) {
        if (!IsDie()) ShowDamage(*damage);
      })
      .AddTo(Life());
  _characterStatus->OnUpdateHp
      .Subscribe([this](const CharacterStatus::HpParam&) {
        if (!IsDie()) ShowHpBar();
      })
      .AddTo(Life());
  OnDieBefore.Subscribe([this] { HideShieldByDie(); }).AddTo(Life());
  // Dying has two steps: OnDieBefore only clears away shield and gauges, while OnDie starts the
  // death itself.
  _characterStatus->OnDie.Subscribe([this] { EnemyDieProcess(false); }).AddTo(Life());
}

void GoCharacterEnemy::HideShieldByDie() {
  if (_shieldEffect) _shieldEffect->SetActive(false);
  auto battle = BattleManager::Instance();
  bool isBossLeft = battle && std::ranges::any_of(battle->EnemyManager->FieldEnemies(), [](auto& enemy) {
                      return enemy && enemy->IsBoss() && !enemy->IsDie();
                    });
  // An ordinary enemy hides its gauges at once. A boss leaves them while the field still lists a
  // living boss, so when one of two bosses falls they stay visible for the other.
  if (!IsBoss() || !isBossLeft) ForEachShieldGauge([](auto& gauge) { gauge.Host().SetActive(false); });
  // Stops at the first activator found; the rest of the components are left alone.
  for (auto& component : _characterComponents)
    if (auto* activator = dynamic_cast<CharacterComponentObjectActivator*>(component.Get()))
      return activator->Clear();
}

std::shared_ptr<CharacterStatus> GoCharacterEnemy::CreateStatusManager(Shared<DataCharacter> dataCharacter) {
  auto status = std::make_shared<CharacterStatus>();
  status->Init(std::move(dataCharacter), Host());
  return status;
}

void GoCharacterEnemy::CreateHpBar() {
  auto battle = BattleManager::Instance();
  _gaugeBar = battle && battle->UI ? battle->UI->SpawnEnemyHp(*this) : nullptr;
  // Drops any boss bar, so CreateBossHpBar has to come after this method, not before it.
  _gaugeBossBar = nullptr;
}

void GoCharacterEnemy::CreateBossHpBar() {
  auto battle = BattleManager::Instance();
  _gaugeBossBar = battle && battle->UI ? battle->UI->SpawnBossHp(*this) : nullptr;
}

// ── What it is ──

bool GoCharacterEnemy::IsMonsterType(E_MonsterType monsterType) const {
  auto& types = _cachedDataEnemy->MonsterTypes;
  return std::ranges::find(types, monsterType) != types.end();
}

bool GoCharacterEnemy::IsMonsterType(std::span<const E_MonsterType> monsterTypes) const {
  // All counts only when it is in the list that is asked for; an empty list matches nothing.
  return std::ranges::any_of(monsterTypes,
                             [this](auto type) { return type == E_MonsterType::All || IsMonsterType(type); });
}

float GoCharacterEnemy::LookAtRotationSpeed() const { return _cachedDataEnemy->Master->RotationSpeed; }

bool GoCharacterEnemy::CheckOutBound() const {
  // False until StartAIAsync has started the tree, and again whenever the tree is paused.
  return _treeOwner && _treeOwner->IsRunning() && !_treeOwner->IsPaused();
}

bool GoCharacterEnemy::IsInvincibility() const {
  return GoCharacterBase::IsInvincibility() || _eventInvincibility;
}

std::shared_ptr<DamageParameter> GoCharacterEnemy::DamageParam() const {
  // Null once it is dead, so callers have to test the result.
  return IsDie() ? nullptr : _damageParamForBody;
}

std::shared_ptr<DamageParameter> GoCharacterEnemy::GetDamageParam() const {
  // Built anew at each call from the current status, so a caller may change it without touching
  // the shared parameters. Unlike those, it gets neither the penalty rate nor the Boss type here.
  auto param = std::make_shared<DamageParameter>(E_DamageType::Missile, _characterStatus->Atk(), &Host());
  param->ElementDamageRate = _characterStatus->ElementDamageRate();
  param->ElementType = GetElementType();
  return param;
}

// ── Moving ──

void GoCharacterEnemy::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  // Move may be called every frame, so _playMoveSE acts as a latch: it falls when a sound starts
  // and rises when that sound ends. Clips with step events are left to PrepareMoveSound.
  if (!_hasMoveSoundEvent && _playMoveSE && !_cachedDataEnemy->MoveSounds.empty()) {
    _playMoveSE = false;
    // The sound can outlast the enemy, so the callback holds a Ptr and tests it.
    RandomMoveSound(power, _cachedDataEnemy->MoveSounds, [self = Ptr(*this)] {
      if (self) self->_playMoveSE = true;
    });
  }
  // Kept for the volume of the step sounds: a power of 0.5 plays them at half volume, 2.5 at full.
  _currentMoveSpeedRate = power;
  GoCharacterBase::Move(direction, power, lookDirection, isMoveAnimation);
}

// A run clip with events sounds each step by them.
void GoCharacterEnemy::PrepareMoveSound() {
  auto run = _characterAnimation->GetAnimationByDefaultName("DefaultRun");
  _hasMoveSoundEvent = run && !run->Events.empty();
  // Without events nothing is subscribed, and Move plays the sounds instead.
  if (!_hasMoveSoundEvent) return;
  auto steps = _characterAnimation->OnMove.Subscribe([this] {
    auto& sounds = _cachedDataEnemy->MoveSounds;
    if (!_playMoveSE || sounds.empty()) return;
    _playMoveSE = false;
    auto& sound = sounds[static_cast<size_t>(Random::Sound(static_cast<int>(sounds.size())))];
    auto end = [self = Ptr(*this)] {
      if (self) self->_playMoveSE = true;
    };
    float volume = std::min(_currentMoveSpeedRate, 1.0f);  // a rush would thunder
    SoundManager::Instance().PlaySe(sound, {.volumeScale = volume, .onComplete = end});
  });
  steps.AddTo(Life());
}

// ── Looks ──

void GoCharacterEnemy::SetEffectColor(float share) {
  for (auto& visual : _meshRenderers) {
    if (!visual) continue;
    visual->overrides.Set("_UseEffectColor", share);
    if (_cachedDataEnemy->IsReinforce)
      visual->overrides.Set("_EffectColor", _cachedDataEnemy->ReinforceColor);
  }
}

// A champion glows again and again: half a second up, one second down.
void GoCharacterEnemy::StartBlinking() {
  // Glow and direction live inside the mutable lambda, so they start from 0 with each
  // subscription.
  auto blink = EveryFrame().Subscribe([this, glow = 0.0f, isRising = true]() mutable {
    float delta = BattleTime::GetDeltaTime(MyTeam());
    // The clamp makes the glow land exactly on its ends, where it turns: rising from 0.95 with a
    // delta of 0.05 would give 1.05, becomes 1, and falls from the next frame on.
    glow = std::clamp(glow + (isRising ? 2 * delta : -delta), 0.0f, 1.0f);
    if (glow >= 1) isRising = false;
    if (glow <= 0) isRising = true;
    SetEffectColor(glow);
  });
  blink.AddTo(Life());
}

void GoCharacterEnemy::ResetAnimation() {
  if (auto animator = _characterAnimation->Animator()) animator->Rebind();
}

void GoCharacterEnemy::ActivateIndicator(bool activate) {
  if (_indicator) _indicator->Activate(activate);
}

void GoCharacterEnemy::ShowTargetMark(bool show) {
  if (_targetMark) _targetMark->SetActive(show);
}

// ── Its own will ──

void GoCharacterEnemy::PauseLogic() {
  GoCharacterBase::PauseLogic();
  Idle();
}

void GoCharacterEnemy::ResumeLogic() {
  // A call during the lock is dropped, not remembered, so someone has to resume it again once the
  // lock is gone.
  if (!_isEventControlLock) GoCharacterBase::ResumeLogic();
}

void GoCharacterEnemy::OnUpdate() {
  auto battle = BattleManager::Instance();
  if (!battle || !_characterStatus || IsDie()) return;
  float delta = BattleTime::GetDeltaTime(E_Team::Enemy);
  // While a hit holds it still, it keeps its old target.
  if (!_isDamageStopped && battle->PlayerManager) SetTarget(battle->PlayerManager->ControlHero());
  UpdateDamageStop(delta);
  // The time counts only while the flag is up. Counted from 0 in frames of 0.4 seconds it reaches
  // 0.4, 0.8 and 1.2, and the third frame clears the flag.
  if (IsDamagedForAI && (_curTimeForDamagedFlag += delta) > 1) IsDamagedForAI = false;
  if (_currentShieldEffectTime > 0) _currentShieldEffectTime -= delta;
}

void GoCharacterEnemy::ForceActivateSpecialSkill(int index, bool disableExistingTrigger) {
  // The index counts handlers, not the skills in the data, since InitializeAsync leaves out skills
  // for which no handler was made. If the second of three has none, index 1 means the third.
  if (index >= 0 && index < static_cast<int>(_specialSkillHandlers.size()))
    _specialSkillHandlers[static_cast<size_t>(index)]->ForceActivate(*this, disableExistingTrigger);
}

void GoCharacterEnemy::ForceDeactivateSpecialSkill(int index) {
  if (index >= 0 && index < static_cast<int>(_specialSkillHandlers.size()))
    _specialSkillHandlers[static_cast<size_t>(index)]->ForceDeactivate();
}

}  // namespace Korvane

/*
 * Sets up a player's hero and runs it through a battle: its gear, bars, skills, auto battle and
 * the events of its animation clips. InitializeAsync must finish before the hero takes part,
 * because the frame and physics steps do nothing until it sets _isReady. Subscriptions made during
 * setup hang on Life(), which EndLife closes before a new setup and on a scene change. In battle,
 * clip events lead to shots, moves and effects, while a behaviour tree steers the hero only when
 * auto battle has enabled it. Whenever the tree lets go or logic resumes, a hero that stands free
 * starts attacking again.
 */
#include "battle/characters/go_character_hero.h"

#include "battle/characters/character_attachers.h"
#include "battle/characters/control_marker_range.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_gauge_bars.h"
#include "battle/missiles/missile_manager.h"
#include "battle/party/player_manager.h"
#include "battle/party/tag_skill_player_base.h"
#include "battle/room/auto_battle_manager.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_prefab_cache.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_status_hero.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/pools/simple_pool.h"
#include "common/sound/sound_extension.h"
#include "core/effects/outline_color_changer.h"
#include "data/skills/data_damage_reduce.h"
#include "framework/data/assets/asset_services.h"
#include "master/config_masters.h"

namespace Korvane {

REGISTER_COMPONENT(GoCharacterHero);

GoCharacterHero::GoCharacterHero() { _myTeam = E_Team::Player; }
GoCharacterHero::~GoCharacterHero() = default;

// ── Setting up ──

Task<> GoCharacterHero::InitializeAsync(Shared<DataCharacter> dataCharacter,
                                        std::shared_ptr<MissileManager> missileManager) {
  // Setup may run again on the same object, so the subscriptions of the last run have to go first
  // or each event would be handled twice.
  EndLife();
  _disposableController = nullptr;
  // Puts the whole HeroState part back to its defaults in one assignment. Any field of it set
  // before this line would be lost.
  static_cast<HeroState&>(*this) = HeroState();
  // The cast gives null for data of another kind, and the steps below use DataHero unchecked, so
  // callers must pass hero data.
  DataHero = std::dynamic_pointer_cast<DataCharacterHero>(dataCharacter);
  co_await GoCharacterBase::InitializeAsync(dataCharacter, missileManager);
  auto rootRotation = KeepRootRotation();
  SetLookAtRotationSpeed(200);
  _treeOwner = GetOrAdd<BehaviourTreeOwner>();
  // Keeps a tree from steering the hero while the setup is still loading.
  ActiveAI(false);
  _aiTreeAsset =
      co_await AssetServices::Loader->LoadAsync<BehaviourTree>("BehaviourTree/Player/HeroBattleAI");
  HeroSkillManager = std::make_shared<Korvane::HeroSkillManager>(*this);
  auto died = _characterStatus->OnDie.Subscribe([this] { CleanUpAtDeath(); });
  died.AddTo(Life());

  auto battle = BattleManager::Instance();
  auto targeting = co_await battle->PrefabCache->GetOrLoadAsync("Prefabs/Targeting");
  // A marker left from an earlier setup is used again instead of making a second one.
  if (targeting && !_targeting) _targeting = Instantiate(*targeting).Get<GoTargeting>();
  HideTargeting();
  co_await DressAsync();
  RegisterAnimationEvents();
  if (!_characterModeling) _characterModeling = CharacterModeling;
  _characterModeling->SetActive(true);
  CharacterAnimator = _characterAnimation->Animator();
  FindVisuals();
  BattleUtil::SetBattleMaterialsAsync(_meshRenderers, "Battle").Forget();
  _outlineColorChanger = Get<OutlineColorChanger>();
  _invincibilityTime = GlobalConfigMaster::GetFloat(E_GlobalConfig::TakeDamageInvincibilityTime, 0.1f);

  _wasOutsideRange = IsOutsideRange();
  co_await PrepareControlMark();
  CreateBars();
  // OnUpdate counts this upwards, so starting at the full cool time lets the first attack come
  // without a wait.
  _curAttackCooltime = Weapon().AttackCoolTime();
  ApplyAbilities();
  _tagSkillPlayer = co_await TagSkillPlayerBase::GenerateAsync(this);
  if (_tagSkillPlayer && missileManager) {
    auto missiles = _tagSkillPlayer->GetMissileScriptEntities();
    // Loading goes on in the background; the setup does not wait for the missiles.
    if (!missiles.empty()) missileManager->PreloadAsync(missiles).Forget();
  }
  SetAngle(GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroFakeAngle, 35));
  // Opens OnUpdate and the range check in PhysicsStep, which rely on the status, weapon and bars
  // prepared above.
  _isReady = true;
  WatchBattle();
}

Task<> GoCharacterHero::DressAsync() {
  CharacterRoot->SetLocalScale(Scale);
  _weaponAttacher = GetOrAdd<CharacterWeaponAttacher>();
  co_await _weaponAttacher->InitializeAsync(DataHero->DataEquipWeapon, CharacterRoot);
  ResetWeaponAnimation();
  auto& hats = GetOrAdd<CharacterHatAttacher>();
  hats.Initialize(DataHero);
  // Only the first hat is put on, since the loop ends with it. A hero without one just keeps his
  // bare head.
  for (auto& equip : DataHero->Equips())
    if (equip->EquipType == E_EquipType::Hat) co_return co_await hats.EquipAsync(equip->Master->Prefab);
}

Task<> GoCharacterHero::PrepareControlMark() {
  _controlMark = Host().Find("ControlMark");
  if (!_controlMark) co_return;
  _controlMark->SetActive(false);
  auto& weapon = *Weapon().WeaponMaster;
  // The range mark is made only for weapons that ask for it, name an effect and have a range above
  // 0. The control mark itself stays, hidden.
  if (weapon.RangeCheckShow != 1 || weapon.RangeCheckEffect.empty() || AttackRangeDistance() <= 0) co_return;
  if (!_controlMarkAttackRange)
    _controlMarkAttackRange =
        co_await BattleUtil::CreateEffectAsync(weapon.RangeCheckEffect, {}, 0, _controlMark);
  if (!_controlMarkAttackRange) co_return;
  _controlMarkAttackRange->SetLocalScale(1);
  _controlMarkAttackRange->SetLocalRotation({1, 0, 0, 0});
  UpdateAttackRangeMark();
}

void GoCharacterHero::CreateBars() {
  auto& ui = BattleManager::Instance()->UI;
  if (!ui) return;
  _chargeSkillBar = ui->SpawnChargeBar(*this);
  if (_chargeSkillBar) _chargeSkillBar->Hide();
  _dashBar = ui->SpawnDashBar(*this);
}

void GoCharacterHero::ApplyAbilities() {
  for (auto& ability : DataHero->Abilities) {
    // Inactive abilities are skipped, and one whose data is missing is logged without holding up
    // the rest.
    if (!ability->IsActive) continue;
    if (ability->SkillType == E_AbilitySkillType::DamageReduce) {
      DataDamageReduceGroup group(ability->SkillId);
      // The group is a local and goes at the end of the block, so each entry gets an object of its
      // own that can outlive it.
      for (auto& reduce : group.Datas) AddDamageReduce(std::make_shared<DataDamageReduce>(reduce));
      if (group.Datas.empty()) LogError("Damage reduce not found : {}", ability->SkillId);
    } else if (ability->SkillType == E_AbilitySkillType::MonsterDamageBonus) {
      if (auto row = MonsterDamageBonusMaster::GetOrDefault(ability->SkillId))
        ApplyMonsterDamageBonus(std::make_shared<DataMonsterDamageBonus>(row));
      else
        LogError("Damage bonus not found : {}", ability->SkillId);
    }
  }
}

void GoCharacterHero::WatchBattle() {
  OnDamage
      .Subscribe([this](const std::shared_ptr<DamageInfo>& damage) {
        if (IsActive() && !IsInvincibility() && damage->Damage != 0)
          ShowText(E_DamageTextType::Hit, HeadTransformForUI()->Position(), std::to_string(damage->Damage));
      })
      .AddTo(Life());
  StatusHero->OnTagReady
      .Subscribe([this] {
        // Told only for a living hero who is off the field, as the one in play has no tag to wait
        // for.
        if (!IsDie() && IsTaggedOut) ShowTagReadyEffect();
      })
      .AddTo(Life());
  auto battle = BattleManager::Instance();
  // Skills may change the hero's range.
  if (battle->PlayerManager)
    battle->PlayerManager->OnAddHeroSkill.Subscribe([this] { UpdateAttackRangeMark(); }).AddTo(Life());
  if (battle->AutoBattleMgr)
    battle->AutoBattleMgr->isOn.Subscribe([this](bool on) { SetAutoBattle(on); }).AddTo(Life());
}

std::shared_ptr<CharacterStatus> GoCharacterHero::CreateStatusManager(Shared<DataCharacter> dataCharacter) {
  // StatusHero and the returned pointer share one object; the member merely keeps the hero type,
  // so its own methods can be called without a cast.
  StatusHero = std::make_shared<CharacterStatusHero>();
  StatusHero->Init(std::move(dataCharacter), Host());
  return StatusHero;
}

void GoCharacterHero::CreateHpBar() {
  auto battle = BattleManager::Instance();
  // Stays null without a battle or its UI, which is why HeadIconRoot checks it.
  _gaugeBar = battle && battle->UI ? battle->UI->SpawnHeroHp(*this) : nullptr;
}

Shared<DataHeroSkill> GoCharacterHero::FindSkill(E_HeroSkillType type) const {
  Shared<DataHeroSkill> last;
  if (HeroSkillManager)
    for (auto& skill : HeroSkillManager->Skills())
      if (skill->SkillType == type && skill->CheckWeaponLimit(*DataHero)) last = skill;
  return last;
}

// ── The end ──

void GoCharacterHero::CleanUpAtDeath() {
  if (IsFreeze()) SetFreeze(false, false);
  SetTagSuperArmorMode(false);
  if (_chargeSkillBar) _chargeSkillBar->Hide();
  if (_dashBar) _dashBar->Host().SetActive(false);
  HideControlMarks();
  HideTargeting();
  _attackDispose.Dispose();
  _disposableController = nullptr;
}

void GoCharacterHero::DisposeEventForSceneMove() {
  // Cleared first, so that a frame arriving during the change no longer touches what is being
  // taken down.
  _isReady = false;
  ActiveAI(false);
  _attackDispose.Dispose();
  _disposeIdle.Dispose();
  _disposableController = nullptr;
  EndLife();
  DisableOutlineEffect();  // a tag's may still be on
  if (StatusHero) StatusHero->Dispose();
}

void GoCharacterHero::RemoveAllComponents() {
  // The status and the weapon are released while the hero still exists; Destroy has to stay last.
  if (_characterStatus) _characterStatus->Dispose();
  if (_weaponAttacher) _weaponAttacher->Destroy();
  Destroy();
}

std::string GoCharacterHero::ToString() const {
  // Needs a finished setup, as neither the data nor the status is checked for null.
  return fmt::format("{} : {}\n{}", DataHero->Master->id, DataHero->Prefab, StatusHero->ToString());
}

// ── Frames and steps ──

void GoCharacterHero::OnUpdate() {
  if (!_isReady) return;
  float delta = BattleTime::GetDeltaTime(E_Team::Player);
  // The cool time stands still while the flag is off; Move turns it on again.
  if (IsCheckAttackCooltime) _curAttackCooltime += delta;
  _curAttackAnimationTime += delta;
  // Without a target nothing is written, so the tree keeps seeing the last one, or the friend that
  // SetAi put there.
  if (_blackBoard && _targetBattleFieldObject)
    _blackBoard->Set("_target", Ptr(_targetBattleFieldObject->Host()));
  UpdateDash(delta);
  // Time is added only while the protection is on. With a limit of 0.1 and frames of 0.04 the sum
  // goes 0.04, 0.08, 0.12, and the third frame ends it.
  if (_invincibilityByTakeDamage && (_curInvincibilityTime += delta) >= _invincibilityTime)
    _invincibilityByTakeDamage = false;
}

void GoCharacterHero::PhysicsStep() {
  GoCharacterBase::PhysicsStep();
  if (_isReady) CheckRangeReentry();
}

void GoCharacterHero::Move(glm::vec3 direction, float power, bool lookDirection, bool isMoveAnimation) {
  if (IsDie() || IsCantControlState()) return;
  // A new step starts only when neither sound is loading or playing. Move may be called in every
  // frame, and the steps would pile up otherwise.
  if (!SoundExtension::IsLoadingOrPlaying(E_Se::Move_Step_1) &&
      !SoundExtension::IsLoadingOrPlaying(E_Se::Move_Step_2)) {
    static const std::vector<std::string> steps{"Move_Step_1", "Move_Step_2"};
    RandomMoveSound(power, steps, {});
  }
  GoCharacterBase::Move(direction, power, lookDirection, isMoveAnimation);
  // Comes after the early return above, so a dead or helpless hero does not set the cool time
  // running.
  IsCheckAttackCooltime = true;
}

void GoCharacterHero::Idle() {
  GoCharacterBase::Idle();
  _isMovingForward = false;
}

const std::string& GoCharacterHero::DustEffect() const {
  // Static because a reference is returned, which has to outlive the call.
  static const std::string dust = "PC/vfx_pc_common_walk_01";
  return dust;
}

Object* GoCharacterHero::HeadIconRoot() const {
  return _gaugeBar ? _gaugeBar->Host().Find("iconRoot") : nullptr;
}

bool GoCharacterHero::IsLongRangeWeaponType() const {
  return Weapon().WeaponMaster->AttackType == "Long_Range";
}

Task<> GoCharacterHero::PlayGetAnimationAsync() { return PlayToIdle("Get"); }
Task<> GoCharacterHero::PlayWinAnimationAsync() { return PlayToIdle("Win"); }

// The trigger is taken by value, since the coroutine still needs it after the caller's text is
// gone.
Task<> GoCharacterHero::PlayToIdle(std::string trigger) {
  co_await Life().Wait(_characterAnimation->SetTriggerAsync(std::move(trigger)));
  // Run counts as an end too, because the hero may be moving again by the time the clip is over.
  co_await Life().Wait(_characterAnimation->AwaitStateAsync({"Idle", "Run"}));
}

Task<> GoCharacterHero::PlayStageHangOnAnimationAsync() {
  co_await _characterAnimation->SetTriggerAsync("HangOn");
  _characterAnimation->TriggerChangeWeapon();
}

// ── Auto battle ──

void GoCharacterHero::SetAi(GoCharacterHero* friendHero) {
  if (!_blackBoard) _blackBoard = GetOrAdd<Blackboard>();
  // Clears the target of an earlier fight before the tree gets the board.
  _blackBoard->Set("attack_target", Ptr<Object>());
  _treeOwner->Blackboard = _blackBoard;
  if (!friendHero) return;
  _blackBoard->Set("_friend", Ptr(friendHero->Host()));
  // The friend serves as the first target, so there is someone to follow until OnUpdate writes a
  // real one.
  _blackBoard->Set("_target", Ptr(friendHero->Host()));
}

void GoCharacterHero::ActiveAI(bool on) {
  // A disabled owner means auto battle is off, and calls from elsewhere must not start the tree
  // then.
  if (!_treeOwner || !_treeOwner->Enabled()) return;
  if (!on)
    _treeOwner->StopBehaviour();
  else if (!IsTaggedOut && !IsPlayingTagSkill() && !_treeOwner->IsRunning() && _aiTreeAsset)
    _treeOwner->StartBehaviour(_aiTreeAsset);
  if (_isDash) _treeOwner->PauseBehaviour();  // a tap has begun it anew
}

void GoCharacterHero::SetAutoBattle(bool on) {
  if (!_treeOwner) return;
  // Read before the tree is stopped, as afterwards the answer would be no in any case.
  bool wasSteered = IsAiRunning();
  // Stopped here directly, because ActiveAI does nothing once the owner is disabled. When turning
  // on, the owner must likewise be enabled before ActiveAI is called.
  if (!on) _treeOwner->StopBehaviour();
  _treeOwner->SetEnabled(on);
  ActiveAI(on);
  // Whom the player takes over fights on where he stands.
  if (!on && wasSteered && StandsFree()) RestartAttack();
}

bool GoCharacterHero::IsAiRunning() const {
  return _treeOwner && _treeOwner->Enabled() && _treeOwner->IsRunning();
}

void GoCharacterHero::ResumeLogic() {
  GoCharacterBase::ResumeLogic();
  // A charge attack that has begun goes on by itself, and so does whom a tree steers.
  if (StandsFree() && !_isInChargeMotion && !IsAiRunning()) RestartAttack();
}

// ── What its clips say ──

void GoCharacterHero::RegisterAnimationEvents() {
  auto& animation = *_characterAnimation;
  animation.OnEvent.Subscribe([this](const CharacterAnimation::BoneEvent& event) { OnAttackEvent(event); })
      .AddTo(Life());
  animation.OnEffectEvent
      .Subscribe(
          [this](const CharacterAnimation::EffectEvent& event) { PlayAnimationEffect(event).Forget(); })
      .AddTo(Life());
  animation.OnTimeEffectEvent
      .Subscribe([this](const CharacterAnimation::TimeEffectEvent& event) {
        PlayAnimationTimeEffect(event).Forget();
      })
      .AddTo(Life());
  animation.OnCharacterMove
      .Subscribe([this](const CharacterAnimation::MoveEvent& event) {
        MoveForwardAsync(event.Power, event.Time, 0);
      })
      .AddTo(Life());
  animation.OnChargeMove
      .Subscribe([this] {
        // Power, time and stop distance come from the status at the moment of the event, so
        // changes made during the battle count.
        MoveForwardAsync(StatusHero->ChargeMovePower(), StatusHero->ChargeMoveTime(),
                         StatusHero->ChargeMoveStopDistance());
        // Stays set until Idle clears it.
        _isMovingForward = true;
      })
      .AddTo(Life());
  animation.SetIsMoveChargeAttack(IsMoveChargeAttack());
}

void GoCharacterHero::OnAttackEvent(const CharacterAnimation::BoneEvent& event) {
  // The order must match the numbers stored in the clips: 0 is a plain shot, 1 a charge attack, 2
  // a tag skill.
  enum AttackEvent { Normal, Charge, Tag };
  auto position = event.Bone ? event.Bone->Position() : Position() + BattleManager::DefaultShootPosUp;
  // Only the height is replaced; the shot keeps the place of the hand on the ground plane.
  if (_isLevitated) position.y = BattleManager::DefaultShootPosUp.y;  // small enemies stand below his hand
  switch (event.Event.Int) {
    case Normal:
      return NormalShot(position, event.Bone.Get());
    case Charge:
      return ExecuteChargeAttack(position, event.Bone.Get(), 1);
    case Tag:
      return;  // the tag skill's own
    default:
      LogError("OnAnimationEvent invalid int parameter => {}", event.Event.Int);
  }
}

// The event is taken by value because the sender's copy may be gone while the effect loads.
Task<> GoCharacterHero::PlayAnimationEffect(CharacterAnimation::EffectEvent event) {
  Ptr animator = _characterAnimation->Animator();
  // Noted before loading, so if the clip changes in the meantime, the wait below ends at once and
  // the effect does not linger.
  auto clip = animator->CurrentClip();
  auto& equips = DataHero->Equips();
  // A key above 0 ties the effect to a piece of gear, and it is skipped unless the hero wears it.
  // With 0 or less it plays for any gear.
  if (event.EquipKey > 0 &&
      std::ranges::none_of(equips, [&](auto& equip) { return equip->Master->GroupKey == event.EquipKey; }))
    co_return;
  auto battle = BattleManager::Instance();
  Ptr<Object> parent = Host();
  auto place = BattleUtil::GetPositionWithCharacterPosition(*this, event.Position);
  if (event.OnCamera && battle->Camera && battle->Camera->EffectRoot()) {
    parent = battle->Camera->EffectRoot();
    place = parent->Position();
  }
  auto pool = battle->EffectPool;
  // An effect that ends with the clip is given back below, not by the pool's timer.
  auto effect = co_await BattleUtil::CreateEffectAsync(event.Name, place,
                                                       event.RemoveAfterAnimation ? 0 : 0.1f, parent);
  if (!effect) co_return;
  effect->SetLocalRotation({1, 0, 0, 0});
  if (!event.RemoveAfterAnimation) co_return;
  co_await UntilOrGone([&] { return !animator || animator->CurrentClip() != clip; });
  // Checked again, since the effect may have been destroyed during the wait.
  if (effect) pool->Return(*effect);
}

Task<> GoCharacterHero::PlayAnimationTimeEffect(CharacterAnimation::TimeEffectEvent event) {
  auto row =
      TimeEffectMaster::GetOrDefault(fmt::format("{}_{}", event.Key, Weapon().WeaponMaster->EquipGroupKey));
  if (!row) row = TimeEffectMaster::GetOrDefault(event.Key);
  if (!row) {
    LogError("OnTimeEffectEvent Time effect master not found : {}", event.Key);
    co_return;
  }
  auto data = std::make_shared<DataTimeEffect>(row, 1);
  ApplyTimeEffect(data);
  if (!event.ForThisClip) co_return;
  Ptr animator = _characterAnimation->Animator();
  auto manager = _timeEffectManager;
  // During a blend the clip may still be the outgoing one, so it is read only after the transition
  // and then watched for a change.
  co_await UntilOrGone([&] { return !animator || !animator->InTransition(); });
  auto clip = animator ? animator->CurrentClip() : nullptr;
  co_await UntilOrGone([&] { return !animator || animator->CurrentClip() != clip; });
  // Goes through a copy, because releasing an effect may change the list being walked. Comparing
  // the data pointer picks the effect applied by this very call and leaves others from the same
  // row alone.
  for (auto& effect : std::vector(manager->CurrentEffects()))
    if (effect->Data == data) effect->ForceRelease();
}

}  // namespace Korvane

// What the player does with a hero, its tags, and how it takes damage.
#include "battle/characters/character_attachers.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/hud/battle_ui.h"
#include "battle/hud/hero_gauge_bars.h"
#include "battle/party/player_manager.h"
#include "battle/party/tag_skill_player_base.h"
#include "battle/room/battle_camera.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/skills/hero_skill_apply_ignore_damage.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/stage/enemy_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "core/device/vibration_manager.h"
#include "core/sound/character_voice_manager.h"
#include "core/sound/sound_manager.h"
#include "data/skills/data_hero_skill.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "master/config_masters.h"

namespace Korvane {

namespace {

void Say(const char* voiceGroup) { CharacterVoiceManager::Instance().PlayAsync(voiceGroup).Forget(); }

// Also of the blow that ends the battle.
void HearBlow(E_Se sound) {
  SoundManager::Instance().PlaySe(std::string(EnumName(sound)), {.decidesBattle = true});
}

}  // namespace

// ── The player's hand ──

void GoCharacterHero::ControlOn(IHeroController& controller, bool disableCharge) {
  // ControlOff undoes what is set up here. A leaving hero is turned away before anything changes,
  // so he keeps his AI and gets no input.
  if (_isLeaving) return;  // his tag may end as he walks into a portal
  // Its presence also tells Dash whether the player holds this hero, so it must exist for as long
  // as he does, and ControlOff has to clear it.
  _disposableController = std::make_unique<Subscriptions>();
  _collisionEventHandler->Activate();
  ActiveAI(false);
  _curAttackCooltime = Weapon().AttackCoolTime();
  if (_curAttackCooltime > 0) IsCheckAttackCooltime = true;
  ShowControlBars(true);
  // A target he already has is kept, and the search runs only when there is none.
  if (!_targetBattleFieldObject) _targetBattleFieldObject = FindTarget();
  _isTouch = _isStartMove = false;
  _touchStopArea = GlobalConfigMaster::GetFloat("TouchStopArea", 0.1f);
  _allowTouchStop = GlobalConfigMaster::GetInt("IsTouchStop", 0) == 1;
  _disableCharge = disableCharge;

  // Each subscription is tied to two lifetimes, the hero's own and this spell of control, and the
  // shorter one ends it. Tied to the hero alone, input handlers would outlive ControlOff and pile
  // up with each tag.
  auto tie = [this](const Subscription& subscription) {
    subscription.AddTo(Life()).AddTo(*_disposableController);
  };
  WatchCharge();
  tie(controller.OnInput.Subscribe([this](const InputInfo& input) { OnStick(input); }));
  tie(controller.OnRelease.Subscribe([this] { OnStickRelease(); }));
  tie(controller.OnDash.Subscribe(
      [this](const InputInfo& input) { Dash({input.Direction.x, input.Direction.y, 0}, true).Forget(); }));
  if (auto& enemies = BattleManager::Instance()->EnemyManager)
    tie(enemies->OnKnockBack.Subscribe([this](const Ptr<GoCharacterBase>& pushed) {
      // Only a push of the current target matters. He keeps it while it is still within attack
      // range and otherwise looks for another one, so pushing a distant enemy never changes his
      // aim.
      if (pushed != _targetBattleFieldObject) return;
      auto inReach = BattleUtil::GetEnemiesWithinRange(MyTeam(), Position(), AttackRangeDistance());
      if (std::ranges::find(inReach, pushed.Get()) == inReach.end()) _targetBattleFieldObject = FindTarget();
    }));
  if (_controlMark) ShowControlMarkAsync(_controlMark).Forget();
  if (_controlMark02) _controlMark02->SetActive(true);
  OnControlOn.Publish();
}

// Shows the charge that the status counts, and changes nothing in it. It shares the lifetime of
// the control, so a hero whom the player doesn't hold gives no sign of charging. Both handlers
// stay silent outside battle mode.
void GoCharacterHero::WatchCharge() {
  auto tie = [this](const Subscription& subscription) {
    subscription.AddTo(Life()).AddTo(*_disposableController);
  };
  tie(StatusHero->OnChargeReady.Subscribe([this](const CharacterStatusHero::ChargeLevel& level) {
    if (BattleManager::Instance()->IsBattleMode()) ShowChargeReadyEffect(level.Count);
  }));
  tie(StatusHero->OnChargeProgress.Subscribe([this](const CharacterStatusHero::ChargeProgress& progress) {
    if (!BattleManager::Instance()->IsBattleMode()) return;
    // The charging run needs at least one full charge and a weapon with two or more charge skills.
    // With a single skill only the count passes on to the animation.
    if (progress.Count >= 1 && Weapon().ChargeSkills().size() >= 2) _characterAnimation->ChargeRun();
    _characterAnimation->SetChargeCount(progress.Count);
  }));
}

// Runs for each input of the stick. The first input of a touch resets the charge, and every one
// then breaks off the attack, charges, moves or idles, and picks a target. During a dash it
// returns at once, or Move and Idle would interfere with the velocity that Dash has set.
void GoCharacterHero::OnStick(const InputInfo& input) {
  if (_isDash || IsCantControlState()) return;
  StopCoAttackCoroutine();
  // The exchange returns the old value, so this block runs only for the first input of a touch.
  // OnStickRelease and ControlOff clear the flag for the next one.
  if (!std::exchange(_isTouch, true)) {
    _isStartMove = false;  // a flick's dash begins when its touch is over
    UpdateCharge(false);
  }
  _isAttackMode = false;
  _attackDispose.Dispose();
  auto battle = BattleManager::Instance();
  // Charging goes on while he is knocked back, as the return for that comes only after this line.
  // It stops when he is tagged out, during a tag transition and outside battle mode.
  UpdateCharge(!IsTaggedOut && !battle->IsInTagTransition && battle->IsBattleMode());
  if (IsKnockedBack()) return;
  // The stick's push doesn't set the speed; it only has to leave the middle.
  bool isGoing = (!_allowTouchStop && _isStartMove) || input.Power > _touchStopArea;
  // With a stop area of 0.1, a first push of 0.05 leaves him idle and one of 0.3 starts him. If
  // the push then falls back to 0.05, he walks on as long as _allowTouchStop is off, because
  // _isStartMove is set, and halts when it is on.
  if (isGoing) {
    _isMovingForward = false;
    _isStartMove = true;
    Move({input.Direction.x, 0, input.Direction.y}, 1);
  } else {
    Idle();
  }
  // The target is chosen anew with each input, as the nearest choice may change while he walks.
  // The mark is moved to it only when it is within range.
  _targetBattleFieldObject = FindTarget();
  if (_targetBattleFieldObject && _targeting && !IsOutsideRange())
    _targeting->Targeting(_targetBattleFieldObject.Get());
}

// Ends the touch and hands the hero back to his AI, while the player's subscriptions stay in place
// for the next touch.
void GoCharacterHero::OnStickRelease() {
  _isTouch = _isStartMove = false;
  _attackCount = FirstComboStep();
  // A charge that is ready is not dropped here. The question must come before StopCharging below,
  // which may change the answer.
  if (!StatusHero->IsChargeSkillReady()) UpdateCharge(false);
  if (_chargeSkillBar) _chargeSkillBar->Hide();
  // Kept because Stop runs even during a dash. The dash sets its velocity just once, at its start,
  // so without this copy he would stand still for the rest of it.
  auto velocity = _velocity;
  Stop();
  RestartAttack();
  if (_isDash) _velocity = velocity;  // a quick tap doesn't end it
  StatusHero->StopCharging();
  ActiveAI(true);
}

// The scale is set to zero before the mark is switched on, so that it doesn't flash up at full
// size. OutBack lets it grow a little beyond its size and settle within 0.6 seconds.
Task<> GoCharacterHero::ShowControlMarkAsync(Ptr<Object> controlMark) {
  controlMark->SetLocalScale(0);
  controlMark->SetActive(true);
  co_await Tween::Scale(*controlMark, 1, 0.6f).SetEase(Ease::OutBack);
}

void GoCharacterHero::HideControlMarks() {
  if (_controlMark) _controlMark->SetActive(false);
  if (_controlMark02) _controlMark02->SetActive(false);
}

void GoCharacterHero::ShowControlBars(bool show) {
  if (_gaugeBar) _gaugeBar->Host().SetActive(show);
  if (_dashBar) _dashBar->Host().SetActive(show);
}

// Takes the hero out of the player's hand, in the reverse sense of ControlOn. SetInvisible calls
// it too, so it also runs for heroes who fall or are tagged out.
void GoCharacterHero::ControlOff() {
  Stop();
  _isTouch = _isAttackMode = false;
  ShowControlBars(false);
  // Drops the input, charge and knockback subscriptions together. A Dash still waiting for a
  // knockback to end sees the null and gives up.
  _disposableController = nullptr;
  _attackDispose.Dispose();
  Idle();
  HideTargeting();
  UpdateCharge(false);  // the finger may still be on the stick
  StopCoAttackCoroutine();
  _collisionEventHandler->Deactivate();
  HideControlMarks();
  OnControlOff.Publish();
}

// ── Dashing ──

static Task<> ShowDashAsync(Ptr<GoCharacterHero> hero) {
  // The effect lasts 0.25 seconds, as long as the dash itself. A change to one needs the same
  // change in the other.
  auto effect = co_await BattleUtil::CreateEffectAsync(
      "Common/PC/vfx_pc_common_dash", hero->GetPosition(E_CharacterPosition::Center), 0.25f, hero->Host());
  if (effect) effect->SetLocalRotation({1, 0, 0, 0});
}

// Spends one dash and drives him in a straight line for a quarter of a second. With inputDir the
// direction is that of the stick, whose y becomes z on the ground; without it the direction is
// taken as it is in the world.
Task<> GoCharacterHero::Dash(glm::vec3 direction, bool inputDir) {
  bool wasControlled = !!_disposableController;
  co_await Life().Until([this] { return !IsKnockedBack(); });  // or the blow would swallow it
  // Control may have been lost during the wait, and the player's dash must not move a hero he no
  // longer holds. A dash that began without control, such as one by the AI, passes.
  if (wasControlled && !_disposableController) co_return;
  bool canMove = IsMoveFixedUpdate() && !IsCantControlState() && !_isJump;
  // All refusals come before the count is lowered, so a dash that doesn't happen costs nothing.
  // The state is read after the wait, since it may have changed meanwhile.
  if (_isDash || !IsActive() || !canMove || _dashCount == 0) co_return;
  if (_treeOwner) _treeOwner->PauseBehaviour();  // in auto battle it would walk him elsewhere
  OnDashReady.Publish(--_dashCount);
  _isMovingForward = false;
  _isStartMove = _isDash = true;
  // Runs when the coroutine's scope is left, so the flag can't stay set and lock OnStick out.
  auto end = ScopedSubscription(Subscription::FromAction([this] {
    _velocity = {};
    _isDash = false;
  }));
  if (inputDir) direction = {direction.x, 0, direction.y};
  LookAtUpdate(Position() + direction);
  // Two and a half times his walking speed: at a speed of 4 and a direction of length 1 it is 10.
  // The lower bound keeps the velocity above zero even when his speed is zero.
  _velocity = direction * std::max(MoveSpeed() * 2.5f, 0.001f);
  SoundManager::Instance().PlaySe("SE_PC_Move_Dash");
  ShowDashAsync(*this).Forget();
  co_await Life().Delay(0.25);
}

// Refills the dashes one after the other. With a total of 2, none left and 3 seconds each, the
// first call only sets the timer to 3. When it runs out the count is 1 and the timer is 3 again,
// and after the next round the count is 2 and the timer 0. From then on the first line returns.
void GoCharacterHero::UpdateDash(float delta) {
  if (_dashCount >= _dashTotal) return;
  auto tell = [this] { OnDashProgress.Publish({_dashCooltime, static_cast<float>(_dashTotal)}); };
  if (_dashCooltime <= 0) {
    _dashCooltime = _dashCooltimeSec;
    tell();
    return;
  }
  _dashCooltime -= delta;
  tell();
  if (_dashCooltime > 0) return;
  DashReady();
  // Overrides what DashReady has set: after the last refill the timer must be 0, so that the next
  // spent dash starts a full wait and the listeners see no time left.
  _dashCooltime = _dashCount < _dashTotal ? _dashCooltimeSec : 0;
  tell();
}

// Gives one dash back but never goes over the total. The event is sent even at the full count, so
// listeners can't take it for a gain.
void GoCharacterHero::DashReady() {
  if (_dashCount < _dashTotal) {
    ++_dashCount;
    _dashCooltime = _dashCooltimeSec;
  }
  OnDashReady.Publish(_dashCount);
}

// ── Tags ──

void GoCharacterHero::SetInvisible() {
  ControlOff();
  _timeEffectManager->ClearDebuff();
  OnTagOut.Publish();
  ClearExternalVelocity();
  IsTaggedOut = true;
  _characterModeling->SetActive(false);
  CharacterRoot->SetActive(false);
  _characterAnimation->ResumeAnimation();  // a clip may hold him, such as that of his fall
  ActiveAI(false);
}

// Brings a hidden hero back. The returned task is already complete, so awaiting it doesn't wait
// for the tenth of a second in which he widens.
Task<> GoCharacterHero::ChangeNormalAsync() {
  if (_weaponAttacher && _weaponAttacher->Weapon) _weaponAttacher->Weapon->SetActive(true);
  IsTaggedOut = _lockDirection = false;
  _collisionEventHandler->Host().SetLayer(_isLevitated ? Layer::PlayerFlying : Layer::Player);
  OnTagIn.Publish();
  // The figure widens into view.
  CharacterRoot->SetLocalScale({0, Scale, Scale});
  _characterModeling->SetActive(true);
  CharacterRoot->SetActive(true);
  Tween::Scale(*CharacterRoot, Scale, 0.1f).SetEase(Ease::InQuart);
  ResetWeaponAnimation();
  return Task<>::FromResult();
}

// Plays the skill of the hero who comes in, and for its length IsTagSkillEnd is false. A hero
// without a skill player goes straight to the clean-up.
Task<> GoCharacterHero::TagSkillAsync(Ptr<GoCharacterHero> swappedCharacter) {
  IsTagSkillEnd = false;
  OnTagSkill.Publish();
  // Also when the skill fails, or no further tag would be possible.
  auto end = Finally([this, swappedCharacter, life = Life()] {
    // The life is captured by itself because the clean-up may run when the hero is gone. It has to
    // be asked before TagSkillCleanUp touches any member.
    if (swappedCharacter && !life.IsOver()) TagSkillCleanUp(*swappedCharacter);
  });
  if (_tagSkillPlayer) co_await _tagSkillPlayer->PlayAsync();
}

// The tag cooltime that starts over is that of the hero who was swapped, while the end of the
// skill is noted on this one.
void GoCharacterHero::TagSkillCleanUp(GoCharacterHero& swappedCharacter) {
  swappedCharacter.StatusHero->TagCooltimeReset();
  IsTagSkillEnd = true;
  OnTagSkillEnd.Publish();
}

// The attack type is written into the script that was passed in, before it is shot, so the
// caller's script is changed too.
void GoCharacterHero::ShootTagMissile(Shared<DataMissileScript> script, glm::vec3 position, Object* shootBone,
                                      float damageRate, bool forceShootForward) {
  script->SetAttackType(DataMissile::E_AttackType::TagSkill);
  ShootMissile(script, position, shootBone, E_HeroAttackType::TagSkill, damageRate, forceShootForward);
}

// The three flags are plain values and not counted. If two effects switch them on, the first one
// to switch them off ends it for both.
void GoCharacterHero::SetTagSuperArmorMode(bool enable) {
  IgnoreKnockBack = IgnoreFreeze = IgnoreStun = enable;
}

void GoCharacterHero::ApplyTagSkillParamBonus(const std::string& paramName, int value) {
  if (_tagSkillPlayer) _tagSkillPlayer->AddParamBonus(paramName, value);
}
void GoCharacterHero::RemoveTagSkillParamBonus(const std::string& paramName, int value) {
  if (_tagSkillPlayer) _tagSkillPlayer->RemoveParamBonus(paramName, value);
}

bool GoCharacterHero::IsPlayingTagSkill() const { return _tagSkillPlayer && _tagSkillPlayer->IsPlaying(); }

// The effect stands at the feet of the hero in play, but its element is that of the partner who is
// ready to come in. An element named Fire would ask for the asset that ends in "_fire", so each
// element needs an asset with its name in lower case.
void GoCharacterHero::ShowTagReadyEffect() {
  SoundExtension::Play(E_Se::Tag_Ready);
  Say("Tag_Available");
  auto& players = *BattleManager::Instance()->PlayerManager;
  auto* hero = players.ControlHero();
  auto effect =
      "Common/PC/vfx_pc_tag_on_01_" + ToLower(std::string(EnumName(players.TagPartner()->GetElementType())));
  BattleUtil::CreateEffectAsync(effect, hero->GetPosition(E_CharacterPosition::Bottom), 2, hero->Host())
      .Forget();
}

// ── Damage ──

bool GoCharacterHero::IsSystemInvisibilityOn() const {
  auto battle = BattleManager::Instance();
  return IsProtected() || (battle && (battle->IsInterrupted() || battle->AreEnemiesBeaten()));
}

bool GoCharacterHero::IsInvincibility() const {
  return GoCharacterBase::IsInvincibility() || _invincibilityByTakeDamage || IsSystemInvisibilityOn();
}

// A stun throws away the charge he has gathered. Its end doesn't bring the charge back.
void GoCharacterHero::Stun(bool enable, bool playAnimation) {
  GoCharacterBase::Stun(enable, playAnimation);
  if (enable) UpdateCharge(false);
}

// Each fitting handler rolls for itself, and the first success decides. Two such skills therefore
// give two chances, and their values don't add up. Handlers of other kinds fail the cast and are
// passed over.
bool GoCharacterHero::IsImmuneBySkill(const DamageParameter& damage) {
  return HeroSkillManager && std::ranges::any_of(HeroSkillManager->Handlers(), [&](auto& each) {
           auto handler = std::dynamic_pointer_cast<HeroSkillApplyIgnoreDamage>(each);
           return handler && handler->ApplyIgnoreDamage(damage.DamageTypes) &&
                  Random::Range(1, 1001) <= handler->Data->Master->Param1;
         });
}

// Hides the numbers for the partner, who isn't the hero in play. When there is no battle or no
// player manager, they are shown.
void GoCharacterHero::ShowHeal(int amount) {
  auto battle = BattleManager::Instance();
  bool isPartner = battle && battle->PlayerManager && battle->PlayerManager->ControlHero() != this;
  if (!isPartner) GoCharacterBase::ShowHeal(amount);
}

// Takes a hit in this order: health, brief invincibility, sound, death, then the signs of pain and
// the push. While he is invincible the whole hit is dropped, push included.
void GoCharacterHero::OnDamageProcess(ICollisionAttacker& attacker, int damage, bool isCritical,
                                      bool ignoreDamage) {
  auto param = attacker.DamageParam();
  if (IsInvincibility() || !param) return;
  // With ignoreDamage only the loss of health is left out. The hit still makes him invincible for
  // a while and can still push him.
  if (!ignoreDamage) GoCharacterBase::OnDamageProcess(attacker, damage, isCritical, false);
  _invincibilityByTakeDamage = true;
  _curInvincibilityTime = 0;
  bool isBodyAttack = param->IsDamageType(E_DamageType::BodyAttack);
  bool isGroundTrap = param->IsDamageType(E_DamageType::GroundTrap);
  if (isBodyAttack) HearBlow(E_Se::PC_Damaged_Crash);
  if (isGroundTrap) HearBlow(E_Se::PC_Damaged_Missile);
  // A dying hero gets no pain voice, slowed time or push; SufferDeath gives its own signs.
  if (IsDie()) return SufferDeath(attacker);

  VibrationManager::Play(1, 0, 0.3f);
  SpeakOfDamage();
  auto battle = BattleManager::Instance();
  if (battle->TimeScale)
    battle->TimeScale->PlayerDamage(GlobalConfigMaster::GetFloat(
        isGroundTrap ? "PlayerDamageStopTimeByTrap" : "PlayerDamageStopTime", 0.25f));
  // Touching an enemy's body uses a fixed push from the configuration and returns here, so the
  // attacker's own knockback power counts only for other blows.
  if (isBodyAttack) {
    if (!IgnoreKnockBack) _attackDispose.Dispose();
    ProcessBodyAttackKnockBack(attacker);
    return;
  }
  if (battle->Camera)
    battle->Camera->CameraEffectAsync("Common/Ingame/vfx_warning_damage_01", false).Forget();
  float power = ConvertIntToDistance(attacker.KnockBackPower());
  if (power <= 0) return;
  // After a shot he rushes anew. Who has run into something would only do so again and again.
  if (param->IsDamageType(E_DamageType::Missile) || param->IsDamageType(E_DamageType::MeleeMissile))
    _isMovingForward = false;
  // The direction runs from the attacker to the hero, so he is pushed away from it. It is cut to
  // length 1 so that the distance depends on the power alone.
  KnockBackProcess(UnitOf(Position() - attacker.AttackerObject().Position()), power, 0.1f);
}

void GoCharacterHero::SufferDeath(ICollisionAttacker& attacker) {
  HearBlow(Random::Sound(2) == 1 ? E_Se::Die_Player_2 : E_Se::Die_Player_1);
  VibrationManager::Play(Haptic::Failure);
  OnHeroDie.Publish(&attacker);
  _timeEffectManager->ClearDebuff();
}

// The hero has other words for a chain of hits. A hit is forgotten after a while, with all before it.
void GoCharacterHero::SpeakOfDamage() {
  constexpr float damageCountWindowTime = 3.5f;
  // The first three hits in a row give the usual words, and the fourth gives the others and sets
  // the count back to 0, so the fifth starts a new chain.
  bool isChain = ++_windowedDamageCount >= 4;
  if (isChain) _windowedDamageCount = 0;
  Say(isChain ? "ChainDamage" : "Damaged");
  Timer(damageCountWindowTime).Subscribe([this] { _windowedDamageCount = 0; }).AddTo(Life());
}

void GoCharacterHero::ProcessBodyAttackKnockBack(const ICollisionAttacker& attacker) {
  if (auto& camera = BattleManager::Instance()->Camera)
    camera->CameraEffectAsync("Common/Ingame/vfx_warning_damage_02", false).Forget();
  // The configuration entry holds two values under one key: the integer is the strength of the
  // push, and the float is its time in seconds.
  float power =
      ConvertIntToDistance(GlobalConfigMaster::GetInt(E_GlobalConfig::HeroBodyDamageKnockBack, 200));
  float time = GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroBodyDamageKnockBack, 0.15f);
  KnockBackProcess(Position() - attacker.AttackerObject().Position(), power, time);
}

// Pushes him and lets him attack again afterwards. Unlike a plain push it waits for the end, as an
// attack restarted earlier would run during the push; the last check skips it if he isn't free by
// then.
Task<> GoCharacterHero::KnockBackAndAttack(glm::vec3 direction, float power, float time) {
  if (IgnoreKnockBack) co_return;
  _characterAnimation->Damage(2);
  co_await Life().Wait(KnockBackAsync(UnitOf(direction), power, time));
  if (StandsFree()) RestartAttack();
}

Routine GoCharacterHero::CoroutineDamageEffect(float duration) {
  SetBaseColor({1, 0.35f, 0.35f, 1});
  co_await Delay(duration);
  SetBaseColor(Color::white);
}

// Waits after switching the light off as well, so a duration of 0.1 takes 0.2 seconds in all and
// repeated calls give an even blink.
Task<> GoCharacterHero::BlinkEffectAsync(float duration) {
  for (bool on : {true, false}) {
    SetRimLight(on);
    co_await Life().Delay(duration);
  }
}

// A hero who is already tagged out has nothing to show and is only hidden. Otherwise the flag
// stays set until he has been hidden at the end, and ReviveAsync waits for that.
Task<> GoCharacterHero::DieAnimationAsync(bool) {
  if (IsTaggedOut) co_return SetInvisible();
  _isPlayingDieAnimation = true;
  auto end = ScopedSubscription(Subscription::FromAction([this] { _isPlayingDieAnimation = false; }));
  co_await Life().Delay(0.05);
  SetAngle(0);
  BattleUtil::CreateEffectAsync("Common/PC/vfx_pc_common_dead_01", GetPosition(E_CharacterPosition::Bottom),
                                2)
      .Forget();
  co_await Life().Wait(_characterAnimation->DieAsync());
  SetInvisible();
}

Task<> GoCharacterHero::ReviveAsync(bool isControlCharacter, bool isSkillRevive, float reviveHpRate) {
  float angle = GlobalConfigMaster::GetFloat(E_GlobalConfig::HeroFakeAngle, 35);
  // The partner is off the field, so he gets no animation, effect or protection. His health is set
  // without regard to reviveHpRate, and his gauge is only reset.
  if (!isControlCharacter) {
    SetAngle(angle);
    if (!isSkillRevive) StatusHero->Revive(1);
    if (_gaugeBar) _gaugeBar->Reset();
    co_return;
  }
  // Without this wait the end of the death animation would call SetInvisible on a hero who has
  // just been revived.
  co_await While([this] { return _isPlayingDieAnimation; });
  _characterAnimation->ReviveAsync().Forget();
  SetAngle(angle);
  co_await BattleUtil::CreateEffectAsync("Common/PC/vfx_pc_common_revival_01",
                                         GetPosition(E_CharacterPosition::Bottom), 2, Host());
  Stop();
  StatusHero->Revive(reviveHpRate);
  if (_gaugeBar) {
    _gaugeBar->Reset();
    _gaugeBar->UpdateGauge(StatusHero->GetHpInfo());
  }
  ShowControlBars(true);
  OnRevive.Publish(this);
  // If the table has no such row he comes back without the extra protection, and nothing else
  // changes.
  if (auto row = TimeEffectMaster::Get("InvincibilityForRevive"))
    ApplyTimeEffect(std::make_shared<DataTimeEffect>(row, 1));
}

// Only the figure rises, by 1 within half a second, while the hero's own position stays on the
// ground. The layer changes at once and doesn't wait for the movement.
void GoCharacterHero::SetLevitationMode(bool enable) {
  _isLevitated = enable;
  auto place = CharacterRoot->LocalPosition();
  Tween::LocalMove(*CharacterRoot, {place.x, enable ? 1 : 0, place.z}, 0.5f).Forget();
  Host().SetLayer(enable ? Layer::PlayerFlying : Layer::Player);
}

// True only for a levitated hero with an obstacle or missile tower within 0.5 of his position. The
// flag is tested first, which spares walking heroes the physics query.
bool GoCharacterHero::ShootsOverObstacles() const {
  constexpr float girth = 0.5f;
  constexpr auto layers = BattleUtil::LayerMaskObstacle | MaskOf(Layer::MissileTower);
  return _isLevitated && Physics::CheckSphere(Position(), girth, layers);
}

}  // namespace Korvane

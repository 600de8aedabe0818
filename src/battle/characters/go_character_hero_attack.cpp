// How a hero aims, attacks again and again, charges and shoots.
#include "battle/characters/character_attachers.h"
#include "battle/characters/control_marker_range.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/gimmicks/go_targeting.h"
#include "battle/hud/hero_gauge_bars.h"
#include "battle/missiles/missile_shooter.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/room/battle_time.h"
#include "battle/room/behaviour_tree_owner.h"
#include "battle/rules/character_status_hero.h"
#include "battle/rules/damage_parameter.h"
#include "battle/rules/directions.h"
#include "battle/skills/hero_skill_manager.h"
#include "battle/time_effects/time_effect_manager.h"
#include "common/sound/sound_extension.h"
#include "core/effects/outline_color_changer.h"
#include "core/sound/character_voice_manager.h"
#include "data/skills/data_damage_reduce.h"
#include "data/skills/data_missile_skill.h"
#include "engine/physics/rigid_body.h"

namespace Korvane {

namespace {

// Sword and hammer strike so near; farther away they throw.
constexpr float strikingDistance = 2.5f;

}  // namespace

// ── Targets ──

void GoCharacterHero::SetTarget(BattleFieldObject* target) {
  _targetBattleFieldObject = target;
  // A null target clears the field but leaves the marker as it is; HideTargeting takes that away.
  if (target && _targeting) _targeting->Targeting(target);
}

void GoCharacterHero::HideTargeting() {
  if (_targeting) _targeting->Hide();
}

// While the AI runs, the blackboard's entry decides alone: an empty one gives null, with no search
// of the base class to fall back on. Otherwise the base class searches, and the marker is hidden
// if it finds nobody.
BattleFieldObject* GoCharacterHero::FindTarget() {
  if (IsAiRunning() && _blackBoard && _blackBoard->Has("attack_target")) {
    auto chosen = _blackBoard->Get<Ptr<Object>>("attack_target");
    return chosen ? chosen->Get<BattleFieldObject>() : nullptr;
  }
  auto* target = GoCharacterBase::FindTarget();
  if (!target) HideTargeting();
  return target;
}

// Null also where the target is a thing or another kind of character, so Target() may be set while
// this is null.
GoCharacterEnemy* GoCharacterHero::TargetEnemy() const { return dynamic_cast<GoCharacterEnemy*>(Target()); }

// The skills stretch the weapon's reach: 4 with a modifier of 1.5 gives 6. A reach of 0 stays 0
// and so keeps its meaning of no limit.
float GoCharacterHero::AttackRangeDistance() const {
  return Weapon().RangeCheckDistance() * (HeroSkillManager ? HeroSkillManager->MissileScaleModifier : 1);
}

int GoCharacterHero::TargetCountWithinRange() const {
  return static_cast<int>(
      BattleUtil::GetEnemiesWithinRange(MyTeam(), Position(), AttackRangeDistance()).size());
}

bool GoCharacterHero::IsOutsideRange() const {
  // A weapon without a limit is never outside, however far away the enemies are.
  return AttackRangeDistance() != 0 && TargetCountWithinRange() == 0;
}

void GoCharacterHero::UpdateAttackRangeMark() {
  // The mark is moved down by the reach, less 1: a reach of 4 puts it at -3.
  if (_controlMarkAttackRange) _controlMarkAttackRange->SetLocalPosition({0, 1 - AttackRangeDistance(), 0});
}

// A thing that is no character stays valid for as long as it exists. A character must also live,
// be active and allow itself to be targeted.
bool GoCharacterHero::HasValidTarget() const {
  if (!_targetBattleFieldObject) return false;
  auto* character = dynamic_cast<GoCharacterBase*>(_targetBattleFieldObject.Get());
  return !character || (!character->IsDie() && character->IsActive() && character->CanBeTargeted());
}

// ── Attacking again and again ──

void GoCharacterHero::AttackMode() {
  // A refused attack returns before either switch, so the AI is left as it was. BeginAttack then
  // runs between the two, and the loop it subscribes outlasts them.
  if (!MayAttack()) return;
  ActiveAI(false);
  BeginAttack(false);
  ActiveAI(true);
}

void GoCharacterHero::AutoAttackMode() {
  // The target is sought before the right to attack is checked, so it is renewed even where no
  // attack follows. BeginAttack(true) relies on it and doesn't search again.
  _targetBattleFieldObject = FindTarget();
  if (!_targetBattleFieldObject)
    FinishAttackMode();
  else if (MayAttack())
    BeginAttack(true);
}

// The controller's subscriptions must exist, so a hero without control doesn't attack, not even by
// way of AutoAttackMode.
bool GoCharacterHero::MayAttack() const {
  return !IsDie() && !IsPlayingTagSkill() && !BattleManager::Instance()->IsInTagTransition &&
         _disposableController && !_timeEffectManager->HoldsCharacter();
}

// Counted from 0: with a Param1 of 1, StepAttack sets the combo count to 1 and triggers "Attack2".
int GoCharacterHero::FirstComboStep() const {
  auto redirect = FindSkill(E_HeroSkillType::RedirectNormalAttackStart);
  return redirect ? redirect->Master->Param1 : 0;
}

void GoCharacterHero::BeginAttack(bool isAuto) {
  // The former loop must go first, or two would strike side by side.
  _attackDispose.Dispose();
  // By way of ApplyAttackSpeed this also sets the current animation time to its full length, so
  // the animation counts as over and a weapon without a cool time can begin at once below.
  ResetWeaponAnimation();
  if (!isAuto) _targetBattleFieldObject = FindTarget();
  // Without a target it rests, and the loop below begins when one comes.
  if (!_targetBattleFieldObject || _curAttackCooltime < Weapon().AttackCoolTime()) {
    _isAttackMode = false;
    if (!_isDash) Idle();
  } else if (Weapon().AttackCoolTime() <= 0 && _curAttackAnimationTime >= _attackAnimationTime) {
    // Starts the clock of this strike; StepAttack takes the animation for over when it reaches
    // _attackAnimationTime again. A weapon whose positive cool time has passed enters neither
    // branch: StepAttack triggers its strike.
    _curAttackAnimationTime = 0;
    _isAttackMode = true;
    _characterAnimation->AttackLoop();
  }
  _redirect = FirstComboStep();
  // The captured wasOutsideRange is kept from step to step and tells StepAttackLoop when the hero
  // crosses the edge of his reach. In the auto case the loop only works on the target that is set
  // and doesn't search for one.
  _attackDispose = EveryStep().Subscribe([this, isAuto, wasOutsideRange = IsOutsideRange()]() mutable {
    // A dash only skips steps; the subscription lives on and the attack resumes after it.
    if (_isDash) return;
    if (!isAuto)
      StepAttackLoop(wasOutsideRange);
    else if (_targetBattleFieldObject) {
      if (_targeting) _targeting->Targeting(_targetBattleFieldObject.Get());
      StepAttack();
    }
  });
  _attackDispose.AddTo(Life());
}

void GoCharacterHero::StepAttackLoop(bool& wasOutsideRange) {
  if (AttackRangeDistance() > 0) {
    bool isOutside = IsOutsideRange();
    // Only a crossing changes the target and the animation here. While he stays on one side, the
    // target is kept as long as the check below accepts it.
    if (isOutside != wasOutsideRange) {
      _targetBattleFieldObject = FindTarget();
      _characterAnimation->Change_RangeAnimation(!isOutside);
    }
    _characterAnimation->SetIsOutsideRange(isOutside);
    wasOutsideRange = isOutside;
  }
  // With the AI running the target is asked for anew in each step, so a change on the blackboard
  // takes effect at once. By hand it is kept until it is no longer valid.
  if (IsAiRunning() || !HasValidTarget()) _targetBattleFieldObject = FindTarget();
  if (!_targetBattleFieldObject) {
    // The exchange lets Idle run once, in the step that loses the target, and not again in each
    // step without one.
    if (std::exchange(_isAttackMode, false)) Idle();
    return;
  }
  if (!wasOutsideRange && _targeting) _targeting->Targeting(_targetBattleFieldObject.Get());
  StepAttack();
}

// Some weapons strike on and on, others once in a while.
void GoCharacterHero::StepAttack() {
  float coolTime = Weapon().AttackCoolTime();
  bool isAnimationOver = _curAttackAnimationTime >= _attackAnimationTime;
  // A leap, or whatever else it has played meanwhile, has ended its strikes.
  if (!_isJump && !_characterAnimation->Animator()->GetBool("AttackLoop") &&
      _characterAnimation->IsLocomotionAnimation())
    _isAttackMode = false;
  // A weapon without a cool time loops its animation. It is triggered again only when something
  // has ended the attack mode and the time of the last strike is over.
  if (!_isAttackMode && coolTime <= 0 && isAnimationOver) {
    _characterAnimation->AttackLoop();
    _curAttackAnimationTime = 0;
    _isAttackMode = true;
  }
  // He turns to the target in every step, also while he waits for the next strike.
  LookAtUpdate(_targetBattleFieldObject->Position());
  // From here on only weapons with a cool time are left; the others are served by the looping
  // animation.
  if (!isAnimationOver || coolTime <= 0) return;
  // Two things must be true: the cool time has passed, and AttackAsync has set the flag again at
  // its end. Until then he rests.
  if (_curAttackCooltime < coolTime || !IsCheckAttackCooltime) {
    Idle();
    return;
  }
  IsCheckAttackCooltime = false;
  // All of this is reset before the strike is triggered, so the next step can't trigger it a
  // second time.
  _curAttackAnimationTime = _curAttackCooltime = 0;
  _attackCount = _redirect;
  Attack(fmt::format("Attack{}", _redirect + 1), &_targetBattleFieldObject->Host());
}

Task<> GoCharacterHero::AttackAsync(std::string trigger, Ptr<Object> target) {
  // Where the mark forbids the attack, the flag is set and the cool time filled up. StepAttack,
  // which had just cleared both, may then try again without waiting for a whole cool time.
  if (_controlMarkRange && !_controlMarkRange->CanAttack()) {
    IsCheckAttackCooltime = true;
    _curAttackCooltime = Weapon().AttackCoolTime();
    co_return;
  }
  co_await GoCharacterBase::AttackAsync(std::move(trigger), std::move(target));
  co_await _characterAnimation->AwaitStateAsync(
      {"Idle", "Run"}, [this] { return IsDie() || _characterAnimation->IsRunning(); });
  // Set only after the strike and the wait for "Idle" or "Run", so that no second strike begins
  // meanwhile and the cool time counts from the end of the first.
  IsCheckAttackCooltime = true;
  _curAttackCooltime = 0;
}

void GoCharacterHero::FinishAttackMode() {
  // The animation goes idle only if he was attacking, so a second call changes nothing.
  if (std::exchange(_isAttackMode, false)) _characterAnimation->Idle();
}

void GoCharacterHero::Stop() {
  GoCharacterBase::Stop();
  _attackDispose.Dispose();
  // With the AI running, the automatic routine must end too, or it could subscribe a new attack
  // loop after its charge. A routine begun by RestartAttack is ended by StopCoAttackCoroutine.
  if (IsAiRunning()) StopAutoAttack();
  FinishAttackMode();
}

// A charge attack first, if one is ready. Who is stunned begins when that is over.
Routine GoCharacterHero::CoAttackStart(bool isAuto) {
  if (!IsActive() || _timeEffectManager->HoldsCharacter()) co_return;
  auto battle = BattleManager::Instance();
  if (StatusHero->IsChargeSkillReady() && battle->IsBattleMode()) {
    // Without a speed the charge motion is left out, and the routine goes on to normal attacks.
    if (StatusHero->ChargeAtkSpeed() == 0) {
      LogError("Invalid Charge Attack Speed");
    } else if (!_controlMarkRange || _controlMarkRange->CanAttack()) {
      _targetBattleFieldObject = FindTarget();
      if (_targetBattleFieldObject) LookAtDirect(_targetBattleFieldObject->Position());
      _attackDispose.Dispose();  // one that rests between its strikes would stop this one
      OnChargeAnimationStart.Publish();
      _isInChargeMotion = true;
      co_await _characterAnimation->SetTriggerAsync("ChargeAttack");
      // _isInChargeMotion is part of the condition, so EndChargeMotion, called from elsewhere,
      // also has a say in this wait.
      co_await _characterAnimation->AwaitStateAsync(
          {"Idle", "Run", "ChargeRunCommon", "ChargeRunUnique"},
          [this] { return !_isInChargeMotion || IsDie() || _characterAnimation->IsRunning(); });
      EndChargeMotion();
    }
  }
  // Asked again, since he may have died or been tagged out during the charge, and the battle may
  // be over or its manager gone. The pointer fetched before the wait is not used for this.
  if (!IsActive() || !BattleManager::Instance() || BattleManager::Instance()->IsGameOver) co_return;
  if (isAuto)
    AutoAttackMode();
  else
    AttackMode();
}

void GoCharacterHero::EndChargeMotion() {
  // The flag pairs this event with the start published in CoAttackStart. Whoever comes first
  // publishes it: the routine itself or one of the methods that stop it.
  if (std::exchange(_isInChargeMotion, false)) OnChargeAnimationEnd.Publish();
}

void GoCharacterHero::StopCoAttackCoroutine() {
  if (_coAttack.Running()) _coAttack.Stop();
  // A stopped routine doesn't reach its own EndChargeMotion, so listeners would wait for the end
  // of the charge in vain.
  EndChargeMotion();
}

void GoCharacterHero::RestartAttack() {
  StopCoAttackCoroutine();
  _coAttack = Start(CoAttackStart(false));
}

// A hero who comes into reach of an enemy again attacks at once.
void GoCharacterHero::CheckRangeReentry() {
  auto battle = BattleManager::Instance();
  // This serves the hero in the player's hand alone; under the AI the tree decides when to attack.
  if (!battle || !battle->PlayerManager || battle->PlayerManager->ControlHero() != this || IsAiRunning())
    return;
  bool isOutside = IsOutsideRange();
  if (isOutside) {
    // The loop is ended in each step outside, so it has to be begun anew when he comes back into
    // reach.
    _attackDispose.Dispose();
    HideTargeting();
    // He may strike on from afar, now without the loop that picks his target and turns him to it.
    if (_isAttackMode && !_isDash) {
      if (!HasValidTarget()) _targetBattleFieldObject = FindTarget();
      if (_targetBattleFieldObject)
        LookAtUpdate(_targetBattleFieldObject->Position());
      else
        FinishAttackMode();
    }
  } else if (_wasOutsideRange && !IsMoving() && StandsFree() && !_isInChargeMotion) {
    // Flag and cool time are set as if the pause were over, so that the first strike on his return
    // needn't wait for it.
    IsCheckAttackCooltime = true;
    _curAttackCooltime = Weapon().AttackCoolTime();
    RestartAttack();
  }
  // Outside sets the mark, and being inside clears it unless he dashes. If he dashes in from
  // outside, it stays true until a step after the dash, in which the branch above can still see
  // it.
  _wasOutsideRange = isOutside || (_wasOutsideRange && _isDash);  // a dash into reach counts at its end
}

Task<> GoCharacterHero::AutoAttackAsync() {
  // A routine that still runs is left alone, so repeated calls don't stack attacks.
  if (!IsAiRunning() || IsTaggedOut || _coAutoAttack.Running()) co_return;
  IsCheckAttackCooltime = true;
  _coAutoAttack = Start(CoAttackStart(true));
  // This ends when the charge is over and the attack loop is subscribed, not when the attacking
  // ends; the loop goes on until it is disposed.
  co_await _coAutoAttack.GetTask();
}

void GoCharacterHero::StopAutoAttack() {
  if (_coAutoAttack.Running()) _coAutoAttack.Stop();
  EndChargeMotion();
  _attackDispose.Dispose();
  HideTargeting();
  FinishAttackMode();
}

// ── Weapons ──

int GoCharacterHero::GetAttackIndex() const {
  // A relic may give all steps one shot.
  auto count = static_cast<int>(Weapon().MissileBaseScripts().size());
  // The combo wraps around: with 3 scripts a count of 4 gives step 1. Without scripts it is 0,
  // which also avoids dividing by zero.
  return count > 0 ? _attackCount % count : 0;
}

// The index counts from 1 and is clamped: with 3 scripts, 0 gives the first and 5 the third. A
// close range weapon that doesn't throw also picks its target anew here, so the target may differ
// after the call. Null without scripts.
Shared<DataMissileScript> GoCharacterHero::GetSkill(int index) {
  if (Throws(*DataHero, Position())) return GetRangeSkill();
  if (Weapon().IsCloseRangeWeapon()) _targetBattleFieldObject = FindTarget();
  auto scripts = DataHero->WeaponBaseMissileScripts();
  if (scripts.empty()) return nullptr;
  return scripts[static_cast<size_t>(std::clamp(index, 1, static_cast<int>(scripts.size())) - 1)];
}

// Static, so it can be asked with the data and a place alone. It counts enemies within 2.5 around
// that place, whoever the present target is.
bool GoCharacterHero::Throws(const DataCharacterHero& hero, glm::vec3 from) {
  return hero.DataEquipWeapon->IsCloseRangeWeapon() &&
         BattleUtil::GetEnemiesWithinRange(E_Team::Player, from, strikingDistance).empty();
}

Shared<DataMissileScript> GoCharacterHero::GetRangeSkill() const {
  // The throw is the last script in the weapon's list, so the order of that list matters.
  auto scripts = DataHero->WeaponBaseMissileScripts();
  return scripts.empty() ? nullptr : scripts.back();
}

void GoCharacterHero::ApplyAttackSpeed(int speed) {
  // Zero would divide by zero below, and a negative speed would give a negative time; both become
  // 10, a tenth of the normal pace.
  if (speed <= 0) {
    LogError("Invalid Attack Speed : {}", speed);
    speed = 10;
  }
  float length =
      _characterAnimation->GetWeaponAnimationLength(Weapon().WeaponType, DataHero->Master->Name, "Attack");
  float rate = static_cast<float>(speed) / 100;
  // The speed is in percent: 150 gives a rate of 1.5, and an animation of 0.9 seconds then takes
  // 0.6. A length that isn't known counts as 1 second. The current time is set to the full one, so
  // the next strike may begin at once.
  _attackAnimationTime = _curAttackAnimationTime = (length > 0 ? length : 1) / rate;
  for (int i = 1; i <= 3; ++i) _characterAnimation->SetAttackSpeed(rate, i);
  LogTrace("Weapon Combo Time : {}, result speedRate =>> {}", 3 * _attackAnimationTime, rate);
  // The charge has a speed of its own, taken from the status and not from the argument.
  _characterAnimation->SetChargeSpeed(StatusHero->ChargeAtkSpeed());
}

void GoCharacterHero::ResetWeaponAnimation() {
  _characterAnimation->SetWeaponAnimation(Weapon().WeaponType, DataHero->IsWeaponUnique(), true).Forget();
  _characterAnimation->SetIsMoveChargeAttack(IsMoveChargeAttack());
  ApplyAttackSpeed(_characterStatus->AtkSpeed());
}

void GoCharacterHero::ChangeWeapon(Shared<Korvane::DataEquipWeapon> weapon) {
  DataHero->ChangeEquip(std::move(weapon), DataHero->DataEquipWeapon);
  // One that rests between its strikes begins without a step of his; the last one may never have rested.
  IsCheckAttackCooltime = true;
}

void GoCharacterHero::ChangeWeaponMissile(Shared<DataMissileScript> script) {
  DataHero->ChangeWeaponMissile(std::move(script));
}

void GoCharacterHero::ShowUniqueWeapon(bool show) {
  if (!_weaponAttacher) return;
  auto& carried = _weaponAttacher->Weapon;  // null where it is the unique one
  // Without a carried weapon the unique one stays visible whatever is asked, or his hands would be
  // empty.
  if (auto* unique = _weaponAttacher->UniqueWeapon()) unique->SetActive(show || !carried);
  if (carried) carried->SetActive(!show);
}

void GoCharacterHero::SetSubWeaponActive(bool active) {
  // It is hidden by scaling its parent to 0, so the object itself stays active.
  if (_weaponAttacher && _weaponAttacher->SubWeapon)
    _weaponAttacher->SubWeapon->Parent()->SetLocalScale(active ? 1 : 0);
}

void GoCharacterHero::EnableOutlineEffect(const std::string& outlineMetaName) {
  if (_outlineColorChanger) _outlineColorChanger->EnableOutlineColorChange(outlineMetaName);
}
void GoCharacterHero::DisableOutlineEffect() {
  if (_outlineColorChanger) _outlineColorChanger->DisableOutlineColorChange();
}

// ── Shots ──

void GoCharacterHero::NormalShot(glm::vec3 position, Object* bone) {
  // His target may have walked behind a block, while others stand in plain view.
  if (Target() && !IsAiRunning() && BattleUtil::IsBehindCover(Position(), *Target())) {
    // If all others are covered too, the usual search decides, and he shoots all the same.
    auto* other = BattleUtil::FindOpenTarget(MyTeam(), Position());
    _targetBattleFieldObject = other ? other : FindTarget();
  }
  // Taken before the shot, since the count goes up at the end. GetSkill counts from 1, hence the 1
  // added below.
  int index = GetAttackIndex();
  auto script = GetSkill(index + 1);
  OnNormalAttackStart.Publish({TargetEnemy(), position});
  auto damage = ShootMissile(script, position, bone, E_HeroAttackType::Normal, 1, false);
  // The target is asked for again, as ShootMissile may have replaced a dead one. The damage is
  // null where nothing was shot, but the combo goes on to its next step even then.
  OnNormalAttackEnd.Publish({index, damage, TargetEnemy()});
  ++_attackCount;
}

void GoCharacterHero::ShootMissile(Shared<DataMissileScript> script, glm::vec3 position, Object* shootBone,
                                   Object*) {
  // The shoot point passed in is not used; the shot takes its point from the ShootPoint member.
  ShootMissile(std::move(script), position, shootBone, E_HeroAttackType::Normal, 1, false);
}

std::shared_ptr<DamageParameter> GoCharacterHero::ShootMissile(Shared<DataMissileScript> script,
                                                               glm::vec3 position, Object* shootBone,
                                                               E_HeroAttackType attackType, float damageRate,
                                                               bool forceShootForward) {
  // A dead enemy is replaced at the last moment, so a shot isn't spent on him while another target
  // can be found.
  if (auto* enemy = TargetEnemy(); !Target() || (enemy && enemy->IsDie()))
    _targetBattleFieldObject = FindTarget();
  auto* target = Target();
  // Running cancels normal shots only; charge attacks and tag skills are shot on the move as well.
  bool isRunning = attackType == E_HeroAttackType::Normal && _characterAnimation->IsRunning();
  if (!script || !_missileShooter || !target || isRunning) return nullptr;

  float volume = 1;
  // The first effect of this type sets the volume; further ones are not looked at.
  if (_timeEffectManager->IsSilenceShootSE)
    for (auto& effect : _timeEffectManager->CurrentEffects()) {
      if (effect->Data->EffectType != E_TimeEffect::SilenceShootSE) continue;
      volume = ConvertIntToRate(effect->Data->Master->SkillValue);
      break;
    }
  // Set before each shot, also to 1, so that the volume returns to normal once the effect is over.
  _missileShooter->SetShootSeVolume(volume);
  // A tag skill goes where the hero faces, like any shot that is forced forward; the others go
  // toward the target. The height is dropped, so the direction is level.
  bool isForward = forceShootForward || attackType == E_HeroAttackType::TagSkill;
  auto way = isForward ? Host().Forward() : UnitOf(target->Position() - Position());
  _shootDirection = {way.x, 0, way.z};
  // This changes the script itself, so it must come before the script is moved to the shooter.
  ProcessMissileSkillsAndBonus(*script, attackType);
  auto damage = GetDamageParam(attackType, damageRate);
  auto aim = target->Position();
  _missileShooter
      ->ShootAsync({.ShootPos = position,
                    .Direction = _shootDirection,
                    .MissileScript = std::move(script),
                    .DamageParameter = damage,
                    .TargetPos = glm::vec3(aim.x, 0.5f, aim.z),
                    .Target = &target->Host(),
                    .ShootBone = shootBone,
                    .ShootPoint = ShootPoint ? ShootPoint->ShootPoint() : nullptr})
      .Forget();
  // The caller gets the object that was handed to the shooter; OnNormalAttackEnd passes it on to
  // its listeners.
  return damage;
}

std::shared_ptr<DamageParameter> GoCharacterHero::GetDamageParam(E_HeroAttackType attackType,
                                                                 float damageRate) const {
  auto& status = *StatusHero;
  // The values of a normal attack are the starting point; charge and tag skill replace all three
  // with their own.
  int attack = status.Atk(), critical = status.Critical();
  float criticalDamage = status.CriticalDamageRate();
  if (attackType == E_HeroAttackType::Charge) {
    attack = status.AtkCharge();
    critical = status.CriticalCharge();
    criticalDamage = status.CriticalDamageRateCharge();
  } else if (attackType == E_HeroAttackType::TagSkill) {
    attack = status.AtkTag();
    critical = status.CriticalTag();
    criticalDamage = status.CriticalDamageRateTag();
  }
  auto& weapon = Weapon();
  // Blunt weapons add to the critical damage of whatever attack type, on top of the values chosen
  // above.
  if (weapon.WeaponType == E_WeaponType::Blunt)
    criticalDamage += ConvertIntToRate(weapon.WeaponMaster->Param1);
  auto param = std::make_shared<DamageParameter>(
      E_DamageType::Missile, attack, &Host(), weapon.DamageStopTime(), critical, criticalDamage, damageRate);
  param->ElementDamageRate = status.ElementDamageRate();
  param->ElementType = GetElementType();
  param->BossDamageRate = status.BossDamageRate();

  if (attackType == E_HeroAttackType::Charge) param->AddDamageType(E_DamageType::ChargeAttack);
  if (attackType == E_HeroAttackType::TagSkill) {
    param->AddDamageType(E_DamageType::TagSkill);
    // Tag skills leave here, so the rates by character and weapon below don't apply to them.
    return param;
  }
  using Rates = HeroAttackRateMaster;
  auto rates = Rates::First<&Rates::GroupKey, &Rates::AnimationType>(DataHero->Master->GroupKey,
                                                                     EnumName(weapon.WeaponAnimationType));
  if (!rates) return param;
  if (attackType == E_HeroAttackType::Charge) {
    param->CharacterAttackRate = rates->ChargeAttackRate;
  } else {
    std::array steps{rates->NormalAttack01Rate, rates->NormalAttack02Rate, rates->NormalAttack03Rate};
    // NormalShot raises the count only after the shot, so this is still the step being shot. Steps
    // 0 to 2 have their own rate; a fourth step, index 3, gets 1.
    auto step = static_cast<size_t>(GetAttackIndex());
    param->CharacterAttackRate = step < steps.size() ? steps[step] : 1;
  }
  return param;
}

void GoCharacterHero::ProcessMissileSkillsAndBonus(DataMissileScript& script, E_HeroAttackType attackType) {
  // The filter works on a list of its own, so the skills held by the manager stay complete for the
  // next shot. Normal attacks keep them all.
  auto skills = std::make_shared<MissileSkills>(HeroSkillManager->GetMissileSkills());
  std::erase_if(*skills, [attackType](auto& skill) {
    if (attackType == E_HeroAttackType::Charge) return skill->Master->IsApplyCharge != 1;
    return attackType == E_HeroAttackType::TagSkill && skill->Master->IsApplyTagSkill != 1;
  });
  script.ApplyMissileSkills(skills);
  script.ApplyMonsterDamageBonus(_damageBonus);
}

void GoCharacterHero::ApplyMonsterDamageBonus(Shared<DataMonsterDamageBonus> bonus) {
  _damageBonus.push_back(std::move(bonus));
}

void GoCharacterHero::RemoveMonsterDamageBonus(const Shared<DataMonsterDamageBonus>& bonus) {
  // Only the first equal entry goes, so a bonus added twice has to be removed twice. One that
  // isn't there is ignored.
  if (auto found = std::ranges::find(_damageBonus, bonus); found != _damageBonus.end())
    _damageBonus.erase(found);
}

float GoCharacterHero::GetDamageReduce(const GoCharacterEnemy& enemy) const {
  // The rates that apply to this enemy are added up, not multiplied: 0.1 and 0.2 give 0.3. The sum
  // isn't capped here.
  float sum = 0;
  for (auto& entry : _damageReduces)
    if (entry->IsActive(*enemy.DataEnemy())) sum += entry->ReduceRate;
  return sum;
}

void GoCharacterHero::RadiusKnockback(float radius, float power, const std::string& shootDownMissileName) {
  // The shot comes first and doesn't depend on whether anybody is near enough to be pushed.
  ProcessShootDownSkill(shootDownMissileName);
  for (auto* object : BattleUtil::GetEnemiesWithinRange(MyTeam(), Position(), radius)) {
    auto* character = dynamic_cast<GoCharacterBase*>(object);
    if (!character) continue;
    if (auto* enemy = dynamic_cast<GoCharacterEnemy*>(character)) {
      if (enemy->IsBoss() || enemy->DataEnemy()->MoveType == E_MoveType::Fixed) continue;
      enemy->Animation()->SetPace(1);
      enemy->StopByDamage();
    }
    character->KnockBackAsync(UnitOf(character->Position() - Position()), power, 0.1f).Forget();
  }
}

void GoCharacterHero::ProcessShootDownSkill(const std::string& shootDownMissileName) {
  // Without the skill nothing is shot. The missile has no target and flies where he faces, and as
  // it doesn't pass through his ShootMissile, missile skills and monster bonuses are not added to
  // it.
  if (!FindSkill(E_HeroSkillType::ShootDown) || !_missileShooter) return;
  _missileShooter
      ->ShootAsync({.ShootPos = Position(),
                    .Direction = Host().Forward(),
                    .MissileScript = std::make_shared<DataMissileScript>(shootDownMissileName),
                    .DamageParameter = GetDamageParam(E_HeroAttackType::Normal),
                    .TargetPos = std::nullopt,
                    .Target = nullptr,
                    .ShootBone = nullptr,
                    .ShootPoint = nullptr})
      .Forget();
}

// ── Charge attacks ──

bool GoCharacterHero::IsMoveChargeAttack() const { return StatusHero->ChargeMovePower() > 0; }

void GoCharacterHero::UpdateCharge(bool enable) {
  bool isBlocked = _disableCharge || _timeEffectManager->IsExistDotDamage(E_DotDamageType::Lightning);
  // A block wins over the request: enabling while lightning damage lasts turns charging off. The
  // bar below asks for more than charging does, so he may charge without a bar, for instance while
  // tagged out.
  StatusHero->ChargeMode(enable && !isBlocked);
  if (!_chargeSkillBar) return;
  auto battle = BattleManager::Instance();
  if (enable && !isBlocked && !IsTaggedOut && (battle->IsTutorial() || battle->IsBattleMode()))
    _chargeSkillBar->Show(StatusHero->MaxChargeCount);
  else
    _chargeSkillBar->Hide();
}

void GoCharacterHero::ShowChargeReadyEffect(int chargeCount) {
  SoundExtension::Play(E_Se::Charge_Ready);
  // The third charge has a common effect whatever the weapon. Otherwise the level is limited to
  // the skills there are: 0 and 1 take the first, and 2 with a single skill takes it too. A
  // missing name falls back to the common first effect.
  auto& skills = Weapon().ChargeSkills();
  std::string effect;
  if (chargeCount == 3)
    effect = "Common/PC/vfx_pc_common_charge_03";
  else if (!skills.empty())
    effect = skills[std::min(static_cast<size_t>(std::max(chargeCount, 1)), skills.size()) - 1]
                 ->Master->ChargeEndEffect;
  if (effect.empty()) effect = "Common/PC/vfx_pc_common_charge_01";
  BattleUtil::CreateEffectAsync(effect, GetPosition(E_CharacterPosition::Center), 2, Host()).Forget();
}

void GoCharacterHero::ShootCharge(Shared<DataMissileScript> script, glm::vec3 position, Object* bone,
                                  float damageRate) {
  if (script)
    ShootMissile(script, position, bone, E_HeroAttackType::Charge, damageRate, IsMoveChargeAttack());
  // The charge is used up even where there was no script to shoot.
  StatusHero->ChargeMode(false);
  _isMovingForward = false;
}

void GoCharacterHero::ExecuteChargeAttack(glm::vec3 position, Object* shootBone, float damageRate) {
  CharacterVoiceManager::Instance().PlayAsync("Execute_ChargeAttack").Forget();
  OnChargeAttackStart.Publish({TargetEnemy(), position});
  auto scripts = FindSkill(E_HeroSkillType::EnhanceChargeMissile)
                     ? DataHero->WeaponChargeEnhancedMissileScripts()
                     : DataHero->WeaponChargeMissileScripts();
  auto& skills = Weapon().ChargeSkills();
  // Only heroes with MultipleCharge charge beyond the first level.
  size_t scriptLevel = 1, effectLevel = 1;
  auto multiple = FindSkill(E_HeroSkillType::MultipleCharge);
  if (int level = StatusHero->CurrentChargeCount(); multiple && level >= 1) {
    // This replaces the rate passed in: with a converted rate of 0.5, level 3 gives 0.5 * 2 + 1 =
    // 2, and level 1 gives 1.
    damageRate = ConvertIntToRate(multiple->Master->Param2) * static_cast<float>(level - 1) + 1;
    auto reached = static_cast<size_t>(level);
    // Where the weapon has fewer scripts than the level, the first is used and not the last: level
    // 3 with 2 scripts gives script 1. The effects follow the same rule on their own.
    if (scripts.size() >= reached) scriptLevel = reached;
    if (skills.size() >= reached) effectLevel = reached;
  }
  // Applied before the shot, whose damage is worked out from his status only afterwards.
  if (!skills.empty() && skills[effectLevel - 1]->TimeEffect)
    ApplyTimeEffect(skills[effectLevel - 1]->TimeEffect);
  ShootCharge(scripts.empty() ? nullptr : scripts[scriptLevel - 1], position, shootBone, damageRate);
}

void GoCharacterHero::ExecuteExtraChargeAttack(float damageRate, bool isProbChargeMissile) {
  auto position = Position() + BattleManager::DefaultShootPosUp;
  auto scripts = DataHero->WeaponChargeMissileScripts();
  auto& skills = Weapon().ChargeSkills();
  if (!skills.empty() && skills.front()->TimeEffect) ApplyTimeEffect(skills.front()->TimeEffect);
  // An extra attack takes the first level whatever the charge, and starts from his own position
  // instead of a bone.
  ShootCharge(scripts.empty() ? nullptr : scripts.front(), position, nullptr, damageRate);
  if (!isProbChargeMissile) return;
  OnChargeAttackStart.Publish({TargetEnemy(), position});
  OnChargeAnimationStart.Publish();
}

void GoCharacterHero::MoveForwardAsync(float power, float time, float stopByDistance) {
  if (_isMovingForward) {
    // Who has been stopped by something strikes where he stands.
    if (_isInChargeMotion && !_rush.Active()) _characterAnimation->FinishChargeMove();
    return;
  }
  // The handle is shared with the step function, so that this can end its own subscription.
  auto move = std::make_shared<Subscription>();
  // Step by step: a long frame would take him past an enemy.
  *move = EveryStep().Subscribe([this, move, power, time, stopByDistance, elapsed = 0.0f]() mutable {
    // A push ends the rush and leaves the velocity alone, since that now belongs to the push.
    if (IsKnockedBack()) return move->Dispose();
    elapsed += BattleTime::GetDeltaTime(MyTeam());
    // The stick or a dash takes over the movement: the rush ends, but his velocity is not cleared,
    // or the new movement would be stopped.
    bool isSteered = _isTouch || _isDash;
    // With a stop distance of 0 the ray isn't cast at all, so neither enemies nor walls end the
    // rush early.
    bool isBlocked = !isSteered && stopByDistance > 0 && IsBlockedAhead(stopByDistance);
    if (!isSteered && elapsed <= time && !isBlocked) {
      Move(Host().Forward(), power, true, false);
      return;
    }
    if (!isSteered) _velocity = {};
    if (isBlocked && Rigidbody()) Rigidbody()->velocity = {};  // or he would go on in this step
    // However the rush ended, except by a push, the animation must leave its moving part.
    if (IsMoveChargeAttack()) _characterAnimation->FinishChargeMove();
    move->Dispose();
  });
  move->AddTo(Life());
  _rush = *move;
}

bool GoCharacterHero::IsBlockedAhead(float stopByDistance) const {
  auto mask = BattleUtil::GetCollisionLayerByTargetTeam(BattleUtil::GetTargetTeamType(MyTeam())) |
              BattleUtil::LayerMaskUnwalkable;
  // The ray starts half a unit above his position and looks far ahead; the distance is judged
  // below.
  auto hit = Physics::RayCast(Position() + glm::vec3(0, 0.5f, 0), Host().Forward(), 1000, mask);
  if (!hit) return false;
  auto& object = hit.collider->Host();
  bool isThing = (MaskOf(object.Layer()) & BattleUtil::LayerMaskFieldObjectWithUnwalkable) != 0;
  // A thing counts by its surface, since a long wall's middle is far away.
  float distance = isThing ? hit.distance : glm::distance(Position(), object.Position());
  // Things and enemies have limits of their own, and that for things depends on the charge level.
  // With a limit of 1.5, a wall hit at 1.2 blocks him, even if its middle is 10 away.
  return distance <= (isThing ? DataHero->ChargeMoveObjectStopDistances(StatusHero->CurrentChargeCount())
                              : stopByDistance);
}

}  // namespace Korvane

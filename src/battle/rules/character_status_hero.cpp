/*
 * Works out a hero's battle stats on request from base values, the bonuses of the run's status
 * skills (_bonus), timed buffs and stage penalties. No total is stored, so a getter shows a change
 * at once, while listeners depend on the events published here. StatusSkillManager adds up the
 * skills and its sums are copied into _bonus; when skills or penalties change the maximum, the hit
 * points are checked against it afterwards. Init has to come first: it creates that manager and
 * subscribes the Update that drives tag cooltime and charge each frame.
 */
#include "battle/rules/character_status_hero.h"

#include "battle/room/battle_manager.h"
#include "core/analytics/analytics.h"
#include "data/characters/data_character_hero.h"
#include "data/run/data_stage_penalty.h"
#include "engine/core/loop.h"

namespace Korvane {

namespace {

int Rounded(float value) { return MathfExt::RoundUpToInt(value); }

// Rounds once, after multiplying by `times`: a rate of 0.25 on 10, three times, rounds 7.5 and not
// 2.5 three times over.
int Share(float rate, int value, int times = 1) {
  return Rounded(rate * static_cast<float>(value) * static_cast<float>(times));
}

}  // namespace

void CharacterStatusHero::Init(Shared<DataCharacter> dataCharacter, Object& owner) {
  CharacterStatus::Init(dataCharacter, owner);
  // The data must be a DataCharacterHero. For another kind the cast gives null, and the next line
  // already dereferences it.
  _data = std::dynamic_pointer_cast<DataCharacterHero>(dataCharacter);
  _tagCooltime = _data->TagCoolTime();
  _startTagCooltime = _data->StartTagCoolTime;
  _finalAttackRate = _finalMoveSpeedRate = _finalAttackSpeedRate = 1;
  _addHealRate = _data->AddHealRate();
  _chargeAtkSpeed = _data->ChargeAtkSpeed();
  _hp = MaxHp();
  _currentChargeCount = 0;
  MaxChargeCount = 1;
  // MaxHp() is only the default; with the flag set, the stored number replaces it.
  if (_data->FlagRemainHp) _hp = _data->RemainHp;
  _statusSkillForHeroSkill = std::make_shared<StatusSkillManager>(*_data);
  OnUpdateAttackSpeed.Publish(_atkSpeed);

  // A second Init would otherwise leave two subscriptions, and cooltime and charge would run at
  // double speed.
  _update.Dispose();
  _update = EveryFrame().Subscribe([this] { Update(); });
  _update.AddTo(owner);
}

std::string CharacterStatusHero::ToString() const {
  std::string text;
  auto add = [&text](std::string_view name, auto value) { text += fmt::format("{} : {}\n", name, value); };
  add("MaxHp", MaxHp());
  add("Atk", Atk());
  add("AtkTag", AtkTag());
  add("AtkSpeed", AtkSpeed());
  add("Critical", Critical());
  add("CriticalDamageRate", CriticalDamageRate());
  add("CriticalDamageRateTag", CriticalDamageRateTag());
  add("MoveSpeed", MoveSpeed());
  add("HealRate", AddHealRate());
  // The lines from here on show skill bonuses, two of them less their penalty. Timed buffs appear
  // only in the totals above.
  add("_bonusAtk", _bonus.AtkStatus - _penaltyAtk);
  add("_bonusAtkTag", _bonus.AtkTag);
  add("_bonusAtkCharge", _bonus.AtkCharge);
  add("_bonusAtkSpeed", _bonus.AtkSpeed);
  add("_bonusMaxHp", _bonus.Hp);
  add("_bonusCritical", _bonus.CriticalStatus - _penaltyCritical);
  add("_bonusTagCritical", _bonus.CriticalTag);
  add("_bonusCriticalCharge", _bonus.CriticalCharge);
  add("_bonusMoveSpeed", GetMoveSpeedForInGame(_bonus.MoveSpeed));
  add("_bonusCriticalDamage", ConvertIntToRate(_bonus.CriticalDamageStatus));
  add("_bonusHealRate", _bonus.AddHpHealRate);
  add("_bonusElementDamageRate", _bonus.ElementDamageRate);
  return text;
}

// ── Stats ──

float CharacterStatusHero::HpUnder(float rate) const { return rate > 0 ? rate * (1 - GetHpInfo().Rate) : 0; }

// Stays at 1 or more whatever penalties take, so a living hero always has room for one hit point.
int CharacterStatusHero::MaxHp() const {
  return std::max(1, _maxHp + _bonus.Hp + _timed.MaxHp - _penaltyMaxHp);
}

// The low-health part is a share of the base attack alone and is added after the floor at 0. With
// _atk 100, a rate of 0.5 and half the hit points left, it adds 25. The final rate then scales
// everything, that part included.
int CharacterStatusHero::AtkOf(int bonus, int timed, float hpUnderRate) const {
  int atk = std::max(_atk + _bonus.AtkStatus - _penaltyAtk + bonus + timed, 0);
  return Rounded((HpUnder(hpUnderRate) * static_cast<float>(_atk) + static_cast<float>(atk)) *
                 _finalAttackRate);
}

int CharacterStatusHero::Atk() const { return AtkOf(_bonus.AtkNormal, _timed.Atk, _hpUnderAttackUpRate); }
int CharacterStatusHero::AtkCharge() const {
  return AtkOf(_bonus.AtkCharge, _atkChargeTimeEffect, _hpUnderAttackUpRate);
}
// Passes 0 because tag attacks get nothing from low health.
int CharacterStatusHero::AtkTag() const { return AtkOf(_bonus.AtkTag, _atkTagTimeEffect, 0); }

// The low-health share is taken from the base speed, so skills and buffs don't enlarge it. It is
// rounded by itself before the final rate rounds the sum again.
int CharacterStatusHero::AtkSpeed() const {
  int speed =
      _atkSpeed + _bonus.AtkSpeed + _timed.AtkSpeed + Share(HpUnder(_hpUnderAttackSpeedUpRate), _atkSpeed);
  return Rounded(_finalAttackSpeedRate * static_cast<float>(speed));
}

// Charge attacks have their own base, bonus and buff counter; with normal attacks they share only
// the final rate.
int CharacterStatusHero::ChargeAtkSpeed() const {
  return Share(_finalAttackSpeedRate, _chargeAtkSpeed + _bonus.ChargeAtkSpeed + _chargeAtkSpeedTimeEffect);
}

// All kinds of attack share this sum and differ only in `bonus`. The floor is needed because
// penalties and debuffs can outweigh the rest.
int CharacterStatusHero::CriticalOf(int bonus) const {
  return std::max(_critical + _bonus.CriticalStatus - _penaltyCritical + _timed.Critical + bonus, 0);
}

// Skill bonuses are integers and are converted here, while the base value and the buffs are rates
// already.
float CharacterStatusHero::CriticalDamageOf(int bonus) const {
  return std::max(_criticalDamage + _timed.CriticalDamage + ConvertIntToRate(_bonus.CriticalDamageStatus) +
                      ConvertIntToRate(bonus),
                  0.0f);
}

float CharacterStatusHero::MoveSpeed() const {
  float speed = _moveSpeed + _timed.MoveSpeed + GetMoveSpeedForInGame(_bonus.MoveSpeed);
  // A speed brought to 0 by its own parts stands still; only the rates below are kept from
  // stopping him. With speed 300, a system rate of 0.05 counts as 0.1, and a final rate of 0.5
  // leaves 15.
  if (speed <= 0) return 0;
  // However many penalties slow him, he can walk on.
  int left = Rounded(speed * std::max(_moveSpeedRateBySystem, 0.1f) * _finalMoveSpeedRate);
  return static_cast<float>(std::max(left, 1));
}

int CharacterStatusHero::EvasionMissile() const {
  return CharacterStatus::EvasionMissile() + _bonus.EvasionMissile +
         Share(HpUnder(_hpUnderEvasionUpRate), _evasionMissile);
}
int CharacterStatusHero::EvasionMelee() const {
  return CharacterStatus::EvasionMelee() + _bonus.EvasionMelee +
         Share(HpUnder(_hpUnderEvasionUpRate), _evasionMelee);
}

float CharacterStatusHero::ElementDamageRate() const { return _elementDamageRate + _bonus.ElementDamageRate; }
float CharacterStatusHero::BossDamageRate() const { return _bossDamageRate + _bonus.BossDamageRate; }

float CharacterStatusHero::BonusMoveSpeed() const {
  return GetMoveSpeedForInGame(_bonus.MoveSpeed) + _timed.MoveSpeed;
}
float CharacterStatusHero::BonusCriticalDamageNormal() const {
  return ConvertIntToRate(_bonus.CriticalDamageNormal);
}
float CharacterStatusHero::BonusCriticalDamageTag() const {
  return ConvertIntToRate(_bonus.CriticalDamageTag);
}
float CharacterStatusHero::BonusCriticalDamageCharge() const {
  return ConvertIntToRate(_bonus.CriticalDamageCharge);
}

// ── Skills, buffs and penalties ──

void CharacterStatusHero::ApplyHeroSkill(const Shared<DataStatusSkill>& status, bool isFirstApply) {
  auto before = _bonus;
  int value = _statusSkillForHeroSkill->ApplySkill(status);
  if (isFirstApply) {
    Analytics::FirebaseEventLogger.LogCustomCharacterEvent("Battle_StatusSkill", _data->Master->id,
                                                           {{.IntParamName = "Value",
                                                             .IntParam = value,
                                                             .StringParamName = "SkillType",
                                                             .StringParam = EnumName(status->SkillType)},
                                                            {.IntParamName = "IsRelic", .IntParam = 1}});
  }
  // Has to precede the healing below: MaxHp() reads _bonus, so the maximum has risen by the time
  // Heal is called. A bonus that goes from 100 to 150 heals 50, but only on the first apply.
  _bonus = *_statusSkillForHeroSkill;
  if (_bonus.Hp != before.Hp) {
    if (isFirstApply && _bonus.Hp > before.Hp) Heal(_bonus.Hp - before.Hp);
    LimitHp();
  }
  if (_bonus.AtkSpeed != before.AtkSpeed) OnUpdateAttackSpeed.Publish(AtkSpeed());
}

void CharacterStatusHero::RemoveHeroSkill(const Shared<DataStatusSkill>& status) {
  _statusSkillForHeroSkill->RemoveSkill(status);
  TakeBonus();
}

void CharacterStatusHero::RecountHeroSkills() {
  _statusSkillForHeroSkill->Update();
  TakeBonus();
}

// Unlike ApplyHeroSkill this never heals, even if the recount raises the maximum.
void CharacterStatusHero::TakeBonus() {
  auto before = std::exchange(_bonus, *_statusSkillForHeroSkill);
  if (_bonus.Hp != before.Hp) LimitHp();
  if (_bonus.AtkSpeed != before.AtkSpeed) OnUpdateAttackSpeed.Publish(AtkSpeed());
}

// Each kind of attack reads its own counter, so a buff for all of them goes into all three. To end
// it, pass the negative amount through this same overload.
void CharacterStatusHero::ApplyAttackUp(int atk) {
  _timed.Atk += atk;
  _atkChargeTimeEffect += atk;
  _atkTagTimeEffect += atk;
}

// Listeners get Atk(), the normal attack, whichever kind was raised.
void CharacterStatusHero::ApplyAttackUp(E_HeroAttackType type, int atk) {
  if (type == E_HeroAttackType::Normal) _timed.Atk += atk;
  if (type == E_HeroAttackType::Charge) _atkChargeTimeEffect += atk;
  if (type == E_HeroAttackType::TagSkill) _atkTagTimeEffect += atk;
  OnUpdateAttack.Publish(Atk());
}

// ChargeAtkSpeed() doesn't read _timed, so the buff is entered in its own counter too.
void CharacterStatusHero::ApplyAttackSpeedUp(int speed) {
  _chargeAtkSpeedTimeEffect += speed;
  CharacterStatus::ApplyAttackSpeedUp(speed);
}

void CharacterStatusHero::LimitHp() { SetHp(_hp); }

// The flag must fall first, or the hit points would still be allowed above the maximum when
// LimitHp runs.
void CharacterStatusHero::SettleHp() {
  _isHpHeld = false;
  LimitHp();
}

// Remembers the amount, since it can't be worked out again later: each is a share of the maximum
// at that moment. From 1000, a rate of 0.25 takes 250, then one of 0.5 takes 375. Removing the
// first gives back exactly 250, for 625.
void CharacterStatusHero::TakeMaxHp(const DataStagePenalty& penalty, int hp) {
  _takenMaxHp.emplace(&penalty, hp);
  _penaltyMaxHp += hp;
  LimitHp();
}

// Looks the penalty up by address, so it must be the same object that was applied. One entry goes
// per call, and a penalty that took nothing leaves the maximum as it is.
void CharacterStatusHero::GiveMaxHpBack(const DataStagePenalty& penalty) {
  if (auto taken = _takenMaxHp.extract(&penalty)) _penaltyMaxHp -= taken.mapped();
  LimitHp();
}

void CharacterStatusHero::ApplyPenalty(DataStagePenalty& penalty) {
  int picked = PickedSkillCount();
  float rate = ConvertIntToRate(penalty.Value);
  switch (penalty.PenaltyType) {
    case E_StagePenaltyType::MoveSpeed:
      _finalMoveSpeedRate -= rate;
      break;
    case E_StagePenaltyType::Hp:
      TakeMaxHp(penalty, Share(rate, MaxHp()));
      break;
    case E_StagePenaltyType::TagCooltime:
      // Here the value is added as seconds and not converted to a rate.
      _bonusStartTagCooltime += static_cast<float>(penalty.Value);
      _bonusTagCooltime += static_cast<float>(penalty.Value);
      break;
    case E_StagePenaltyType::DamageUp:
      ApplyDamageIncrease(rate);
      break;
    case E_StagePenaltyType::Attack:
      _finalAttackRate *= rate;
      break;
    case E_StagePenaltyType::AttackSpeed:
      _finalAttackSpeedRate *= rate;
      break;
    case E_StagePenaltyType::AttackRelicCount:
      _penaltyAtk += Share(rate, _atk, picked);
      // Kept for RemovePenalty, as the count may have grown by then. With _atk 80, a rate of 0.125
      // and 3 picked, 30 is taken, and the stored 3 gives the same 30 back.
      penalty.CustomValue = picked;
      break;
    case E_StagePenaltyType::HpRelicCount:
      TakeMaxHp(penalty, Share(rate, MaxHp(), picked));
      penalty.CustomValue = picked;
      break;
    case E_StagePenaltyType::CriticalRelicCount:
      _penaltyCritical += Share(rate, _critical, picked);
      penalty.CustomValue = picked;
      break;
    default:
      break;  // those act elsewhere
  }
}

void CharacterStatusHero::RemovePenalty(DataStagePenalty& penalty) {
  float rate = ConvertIntToRate(penalty.Value);
  switch (penalty.PenaltyType) {
    case E_StagePenaltyType::MoveSpeed:
      _finalMoveSpeedRate += rate;
      break;
    case E_StagePenaltyType::Hp:
    case E_StagePenaltyType::HpRelicCount:
      GiveMaxHpBack(penalty);
      break;
    case E_StagePenaltyType::TagCooltime:
      _bonusStartTagCooltime -= static_cast<float>(penalty.Value);
      _bonusTagCooltime -= static_cast<float>(penalty.Value);
      break;
    case E_StagePenaltyType::DamageUp:
      ApplyDamageIncrease(-rate);
      break;
    case E_StagePenaltyType::Attack:
      _finalAttackRate /= rate;
      break;
    case E_StagePenaltyType::AttackSpeed:
      _finalAttackSpeedRate /= rate;
      break;
    case E_StagePenaltyType::AttackRelicCount:
      _penaltyAtk -= Share(rate, _atk, penalty.CustomValue);
      break;
    case E_StagePenaltyType::CriticalRelicCount:
      _penaltyCritical -= Share(rate, _critical, penalty.CustomValue);
      break;
    default:
      break;
  }
}

void CharacterStatusHero::Revive(float reviveHpRate) {
  CharacterStatus::Revive(reviveHpRate);
  // While he was dead, Update kept publishing a rate of 0, but the time passed wasn't lost. A
  // cooltime that is over is shown again at once.
  if (IsTagSkillReady()) OnUpdateTagCooltime.Publish({1, 0});
}

// ── Tag and charge ──

void CharacterStatusHero::Update() {
  if (IsDie()) {
    OnUpdateTagCooltime.Publish({0, TagCooltime()});
    _currentChargeCount = 0;
    return;
  }
  auto battle = BattleManager::Instance();
  if (!battle || (!battle->IsGameStarted && !battle->IsTutorial())) return;
  if (_isCharging) UpdateCharge();
  // Only this is announced: where a hero falls, the partner's time is cut short too.
  bool wasReady = IsTagSkillReady();
  // Goes on counting past the end, so if the cooltime grows later, the extra time counts towards
  // it. The readiness taken before this line makes OnTagReady fire only in the frame that crosses
  // the limit.
  _currentTagCooltime += Time::Delta();
  if (!wasReady && IsTagSkillReady()) OnTagReady.Publish();
  UpdateTagCooltime();
}

float CharacterStatusHero::TagCooltime() const {
  return _tagCooltime + _bonusTagCooltime - _bonus.TagCooltime;
}

// The field holds time passed, not time left. With a cooltime of 20 and a start value of 5 it
// begins at 15, so 5 seconds remain.
void CharacterStatusHero::TagCooltimeInitialize() {
  _currentTagCooltime = TagCooltime() - _data->StartTagCoolTime;
}

void CharacterStatusHero::SetTagCooltime(float cooltime) {
  _currentTagCooltime = cooltime;
  UpdateTagCooltime();
}

// Adds, because more time passed means less to wait.
void CharacterStatusHero::TagCooltimeReduce(float time) { SetTagCooltime(_currentTagCooltime + time); }

void CharacterStatusHero::UpdateTagCooltime() {
  float cooltime = TagCooltime();
  // Testing this first also keeps a cooltime of 0 out of the division. With 4 of 10 seconds
  // passed, the other branch publishes 0.4 and 6.
  if (_currentTagCooltime >= cooltime)
    OnUpdateTagCooltime.Publish({1, 0});
  else
    OnUpdateTagCooltime.Publish({_currentTagCooltime / cooltime, cooltime - _currentTagCooltime});
}

void CharacterStatusHero::UpdateCharge() {
  _currentChargeTime += Time::Delta();
  if (_currentChargeTime >= ChargeTime()) {
    int before = _currentChargeCount;
    _currentChargeCount = std::min(before + 1, MaxChargeCount);
    // Time beyond the limit is dropped, so a frame gains one level at most. At the maximum the
    // time still starts over, but OnChargeReady stays silent.
    _currentChargeTime = 0;
    if (before < MaxChargeCount) OnChargeReady.Publish({_currentChargeCount, MaxChargeCount});
  }
  OnChargeProgress.Publish({CurrentChargeRate(), _currentChargeCount});
}

void CharacterStatusHero::ChargeMode(bool isCharging) {
  if (!isCharging) {
    _currentChargeTime = 0;
    _currentChargeCount = 0;
    OnChargeProgress.Publish({0, 0});
  }
  // Published before the field changes, so a listener that asks IsCharging() still gets the old
  // answer. Starting resets nothing: after StopCharging, time and levels carry on.
  if (isCharging != _isCharging) OnChargeMode.Publish(isCharging);
  _isCharging = isCharging;
}

float CharacterStatusHero::ChargeTime() const {
  return _statusSkillForHeroSkill->ChargeTime(_currentChargeCount) -
         _data->ChargeTimeReduce(_currentChargeCount);
}

float CharacterStatusHero::CurrentChargeRate() const {
  float time = ChargeTime();
  // Reductions can use up the whole charge time; the rate is then 0 instead of a division by zero.
  return time > 0 ? _currentChargeTime / time : 0;
}

// This and the two below depend on the levels reached, so read them before ChargeMode(false) sets
// the count to 0.
float CharacterStatusHero::ChargeMoveTime() const {
  return _data->ChargeMoveTime(_currentChargeCount) +
         _statusSkillForHeroSkill->ChargeMoveTime(_currentChargeCount);
}
float CharacterStatusHero::ChargeMovePower() const {
  return _data->ChargeMovePower(_currentChargeCount) +
         _statusSkillForHeroSkill->ChargeMovePower(_currentChargeCount);
}
float CharacterStatusHero::ChargeMoveStopDistance() const {
  return _data->ChargeMoveStopDistance(_currentChargeCount) +
         _statusSkillForHeroSkill->ChargeMoveStopDistance(_currentChargeCount);
}

}  // namespace Korvane

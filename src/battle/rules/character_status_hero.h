#pragma once

#include "battle/room/battle_enums.h"
#include "battle/rules/character_status.h"
#include "data/skills/status_skill_manager.h"

namespace Korvane {

class DataCharacterHero;
class DataStagePenalty;

// A hero's stats: those of each kind of attack, what relics add during the run, the charge of the next
// charge attack, and the time until it may be tagged in.
class CharacterStatusHero final : public CharacterStatus {
 public:
  struct CooltimeParam {
    float Rate = 0;  // 1 when it is over
    float RemainTime = 0;
  };
  struct ChargeProgress {
    float Rate = 0;  // to the next level
    int Count = 0;   // levels reached
  };
  struct ChargeLevel {
    int Count = 0;
    int Max = 0;
  };

  Subject<CooltimeParam> OnUpdateTagCooltime;  // every frame
  Subject<> OnTagReady;
  Subject<ChargeProgress> OnChargeProgress;
  Subject<bool> OnChargeMode;  // begins or ends to charge
  Subject<ChargeLevel> OnChargeReady;

  void Init(Shared<DataCharacter> dataCharacter, Object& owner) override;
  void Dispose() override { _update.Dispose(); }
  ~CharacterStatusHero() override { _update.Dispose(); }
  std::string ToString() const;

  int MaxHp() const override;
  int Atk() const override;  // of normal attacks
  // Without buffs and penalties.
  int LastingAtk() const { return _atk + _bonus.AtkStatus + _bonus.AtkNormal; }
  int AtkCharge() const;
  int AtkTag() const;
  int AtkSpeed() const override;
  int ChargeAtkSpeed() const;
  int Critical() const override { return CriticalOf(_bonus.CriticalNormal); }
  int CriticalCharge() const { return CriticalOf(_bonus.CriticalCharge); }
  int CriticalTag() const { return CriticalOf(_bonus.CriticalTag); }
  float CriticalDamageRate() const override { return CriticalDamageOf(_bonus.CriticalDamageNormal); }
  float CriticalDamageRateCharge() const { return CriticalDamageOf(_bonus.CriticalDamageCharge); }
  float CriticalDamageRateTag() const { return CriticalDamageOf(_bonus.CriticalDamageTag); }
  float MoveSpeed() const override;  // a whole number
  float AddHealRate() const override { return _addHealRate + _bonus.AddHpHealRate; }
  int EvasionMissile() const override;
  int EvasionMelee() const override;
  float ElementDamageRate() const override;
  float BossDamageRate() const override;

  // What skills and buffs of the run add.
  int BonusAtk() const { return _bonus.AtkNormal + _timed.Atk; }
  int BonusAtkSpeed() const { return _bonus.AtkSpeed + _timed.AtkSpeed; }
  int BonusMaxHp() const { return _bonus.Hp + _timed.MaxHp; }
  float BonusMoveSpeed() const;
  int BonusCritical() const { return _bonus.CriticalNormal; }
  int BonusCriticalTag() const { return _bonus.CriticalTag; }
  int BonusCriticalCharge() const { return _bonus.CriticalCharge; }
  float BonusCriticalDamageNormal() const;
  float BonusCriticalDamageTag() const;
  float BonusCriticalDamageCharge() const;
  float BonusHealRate() const { return _bonus.AddHpHealRate; }
  float BonusElementDamageRate() const { return _bonus.ElementDamageRate; }

  // Status skills gained in the run. One that was had before, in an earlier room, doesn't heal.
  void ApplyHeroSkill(const Shared<DataStatusSkill>& status, bool isFirstApply);
  void RemoveHeroSkill(const Shared<DataStatusSkill>& status);
  // Those that count relics have a new number. The order in which they came doesn't matter any more.
  void RecountHeroSkills();

  void ApplyAttackUp(int atk) override;  // of all kinds of attacks
  void ApplyAttackUp(E_HeroAttackType type, int atk);
  void ApplyAttackSpeedUp(int speed) override;
  void ApplyMaxHpUp(int hp) { _timed.MaxHp += hp; }
  // Rates that count fully when no hit points are left.
  void ApplyHpUnderAttackUp(float attackUp) { _hpUnderAttackUpRate += attackUp; }
  void ApplyHpUnderAttackSpeedUp(float attackSpeedUp) { _hpUnderAttackSpeedUpRate += attackSpeedUp; }
  void ApplyHpUnderEvasionUp(float evasionUp) { _hpUnderEvasionUpRate += evasionUp; }

  // While a room is built the maximum isn't whole yet. The hit points are cut to it only at the end.
  void HoldHp() { _isHpHeld = true; }
  void SettleHp();

  void ApplyPenalty(DataStagePenalty& penalty);
  void RemovePenalty(DataStagePenalty& penalty);

  void Revive(float reviveHpRate) override;

  // ── Tag ── in seconds
  float TagCooltime() const;
  float PlainTagCooltime() const { return _tagCooltime; }
  float StartTagCooltime() const { return _startTagCooltime + _bonusStartTagCooltime; }
  float BonusTagCooltime() const { return _bonusTagCooltime; }
  float CurrentTagCooltime() const { return _currentTagCooltime; }  // that has passed
  bool IsTagSkillReady() const { return TagCooltime() - _currentTagCooltime <= 0; }
  void ApplyFixedBaseTagCooltime(float fixedCooltime) { _tagCooltime = fixedCooltime; }
  // As at the start of a battle.
  void TagCooltimeInitialize();
  void SetTagCooltime(float cooltime);
  void TagCooltimeReduce(float time);
  void TagCooltimeReset() { _currentTagCooltime = 0; }
  void UpdateTagCooltime();

  // ── Charge ──
  void ChargeMode(bool isCharging);
  void StopCharging() { _isCharging = false; }  // keeps what it has
  bool IsCharging() const { return _isCharging; }
  bool IsChargeSkillReady() const { return _currentChargeCount > 0; }
  int CurrentChargeCount() const { return _currentChargeCount; }
  float ChargeTime() const;  // for the next level
  float CurrentChargeRate() const;
  // Of the move that goes with the charge attack.
  float ChargeMoveTime() const;
  float ChargeMovePower() const;
  float ChargeMoveStopDistance() const;
  int MaxChargeCount = 1;

 private:
  int CriticalOf(int bonus) const;
  float CriticalDamageOf(int bonus) const;
  int AtkOf(int bonus, int timed, float hpUnderRate) const;
  float HpUnder(float rate) const;
  void LimitHp();
  void TakeBonus();
  void TakeMaxHp(const DataStagePenalty& penalty, int hp);
  void GiveMaxHpBack(const DataStagePenalty& penalty);
  void Update();
  void UpdateCharge();

  Shared<DataCharacterHero> _data;
  std::shared_ptr<StatusSkillManager> _statusSkillForHeroSkill;  // skills of the run
  StatusBonuses _bonus;                                          // what they add
  Subscription _update;

  int _chargeAtkSpeed = 0, _chargeAtkSpeedTimeEffect = 0;
  int _atkChargeTimeEffect = 0, _atkTagTimeEffect = 0;
  float _finalAttackRate = 1, _finalAttackSpeedRate = 1, _finalMoveSpeedRate = 1;
  std::multimap<const DataStagePenalty*, int> _takenMaxHp;  // by each
  int _penaltyMaxHp = 0, _penaltyAtk = 0, _penaltyCritical = 0;
  float _hpUnderAttackUpRate = 0, _hpUnderAttackSpeedUpRate = 0, _hpUnderEvasionUpRate = 0;

  float _tagCooltime = 0, _bonusTagCooltime = 0;
  float _startTagCooltime = 0, _bonusStartTagCooltime = 0;
  float _currentTagCooltime = 0;

  float _currentChargeTime = 0;
  int _currentChargeCount = 0;
  bool _isCharging = false;
};

}  // namespace Korvane

/*
 * Links the hero with its partner: shots and better healing while the hero waits, healing or
 * shared damage when it is hit, and protection while the partner is dead or weak. Two more skills
 * start an effect when the hero is hit and speed up the enemies. Apply registers listeners on the
 * hero, the enemies or a timer, and lasting changes to stats are undone at release. PartnerSkills
 * lists the handlers by skill type.
 */
#include <set>

#include "battle/skills/handlers/hero_skill_family.h"
#include "data/skills/data_damage_reduce.h"

namespace Korvane {
namespace {

// The hero shoots while it waits for its turn.
class HeroSkillApplyPartnerAttackByTime final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _damage = std::make_shared<DamageParameter>(E_DamageType::Missile, 0, &hero.Host());
    // Needs the hero that the base Apply sets and the damage made above, which starts with an
    // attack of 0.
    MeasureAttack();
    auto script = std::make_shared<DataMissileScript>(Row().SkillId);
    Listen(Interval(Rate(Row().Param1)), [this, shooter = MakeShooter(), script] {
      // A turn without a target or outside the wait is lost, and the next chance comes with the
      // next interval.
      if (!IsWaiting() || !CanActive()) return;
      auto* target = Battle().EnemyManager->GetClosestEnemy(_hero->Position());
      if (!target) return;
      Shoot(*shooter, script, _damage, _hero->Position() + BattleManager::DefaultShootPosUp, &target->Host(),
            UnitOf(target->Position() - _hero->Position()));
      AddActiveCount();
    });
  }
  // Changes the damage object that the timer's shots share, so the next shot uses the new attack.
  void MeasureAttack() override {
    auto attack = static_cast<float>(_hero->StatusHero->Atk());
    _damage->UpdateAttack(MathfExt::RoundUpToInt(Rate(Row().Param2) * attack));
  }

 private:
  std::shared_ptr<DamageParameter> _damage;
};

// Heals better while it waits.
class HeroSkillApplyPartnerHealRateUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // The hero may already be waiting, and then no tag out comes to start it. No effect is shown
    // for this start.
    SetActive(!IsControlHero());
    Listen(hero.OnTagOut, [this] {
      if (_isActive || IsControlHero()) return;  // a portal hides the hero in play, too
      SetActive(true);
      AttachEffectAsync(_hero, false).Forget();
    });
    Listen(hero.OnTagIn, [this] { SetActive(false); });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) SetActive(false);
  }

 private:
  void SetActive(bool active) {
    // Only a real change reaches the status, so repeated tags can't add the rate twice and Release
    // can't take it off twice.
    if (std::exchange(_isActive, active) == active) return;
    _hero->StatusHero->ApplyHealRateUp(active ? Rate(Row().Param1) : -Rate(Row().Param1));
  }

  bool _isActive = false;
};

class HeroSkillApplyPlayerHitPartnerHeal final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.OnDamage, [this, partner = Ptr(Partner())] {
      // The cooldown is asked last, so that a hit without a partner or with a failed roll leaves
      // it alone. The partner is the one found at Apply.
      if (partner && RollOrAlways(Row().Param2) && CanActive() && PassStrictCooltime(Rate(Row().Param3)))
        partner->HealByRate(Rate(Row().Param1), true);
    });
  }
};

// The hero is tougher while its partner is in need.
class PartnerInNeedSkill : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // The objects are kept, since the same ones must be given to the hero and later taken away.
    for (auto& reduce : DataDamageReduceGroup(Row().SkillId).Datas)
      _reduces.push_back(std::make_shared<DataDamageReduce>(reduce));
    if (!Row().SkillId2.empty()) _statusSkills = StatusSkills(Row().SkillId2);
    // The partner may have come into the room like that.
    Listen(EveryFrame(), [this] {
      if (auto* partner = Partner()) SetActive(IsInNeed(*partner));
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) SetActive(false);
  }

 protected:
  virtual bool IsInNeed(const GoCharacterHero& partner) const = 0;

 private:
  void SetActive(bool active) {
    // CanActive is asked only for switching on, so that switching off can't be refused. A refused
    // start leaves the state off and is tried again in the next frame.
    if (active == _isActive || (active && !CanActive())) return;
    _isActive = active;
    for (auto& reduce : _reduces) {
      if (active)
        _hero->AddDamageReduce(reduce);
      else
        _hero->RemoveDamageReduce(reduce);
    }
    for (auto& status : _statusSkills) {
      if (active)
        _hero->StatusHero->ApplyHeroSkill(status, false);
      else
        _hero->StatusHero->RemoveHeroSkill(status);
    }
    if (active) AddActiveCount();
  }

  std::vector<Shared<DataDamageReduce>> _reduces;
  std::vector<Shared<DataStatusSkill>> _statusSkills;
  bool _isActive = false;
};

class HeroSkillApplyDamageReduceByPartnerDead final : public PartnerInNeedSkill {
  bool IsInNeed(const GoCharacterHero& partner) const override { return partner.IsDie(); }
};

// A rate equal to the limit counts: with a limit of 0.3, a partner at exactly 0.3 is in need.
class HeroSkillApplyDamageReduceByPartnerHpUnder final : public PartnerInNeedSkill {
  bool IsInNeed(const GoCharacterHero& partner) const override {
    return partner.Status()->GetHpInfo().Rate <= Rate(Row().Param1);
  }
};

// What the hero suffers, the partner suffers too.
class HeroSkillApplyShareDamage final : public HeroSkillApplyHandler {
 public:
  int CompareValue() const override { return Row().Param1; }
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.StatusHero->ApplyDamageReduce(Rate(Row().Param1));
    Listen(hero.OnDamage, [this](const std::shared_ptr<DamageInfo>& damage) {
      // Control is what stops an echo: if both heroes have this skill, the partner who takes the
      // damage isn't in control and passes nothing back. Damage below 1 isn't shared.
      if (damage->Damage < 1 || !IsControlHero() || !CanActive()) return;
      auto* partner = Partner();
      if (!partner || partner->IsDie()) return;
      partner->ForceDamage(damage->Damage, {E_DamageType::Unknown}, false, E_ElementType::Neutral);
      AddActiveCount();
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) _hero->StatusHero->ApplyDamageReduce(-Rate(Row().Param1));
  }
};

class HeroSkillApplyPlayerHitTimeEffect final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto effect = MakeTimeEffect(Row().SkillId, Data->Level);
    if (!effect) return;
    Listen(hero.OnDamage, [this, effect] {
      if (!RollOrAlways(Row().Param2) || !CanActive() || !PassStrictCooltime(Rate(Row().Param1)) ||
          !IsControlHero())
        return;
      _hero->ApplyTimeEffect(effect);
      AddActiveCount();
    });
  }
};

// Makes the hero faster, and the enemies too.
class HeroSkillApplyAllCharacterMoveSpeedUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (!Row().SkillId.empty()) GiveStatusSkills(Row().SkillId, isFirstApply);
    // The listener reaches only later enemies, so those already in the field are done here.
    for (auto& enemy : Battle().EnemyManager->FieldEnemies()) SpeedUp(enemy);
    Listen(Battle().EnemyManager->OnSpawned, [this](const Ptr<GoCharacterEnemy>& enemy) { SpeedUp(enemy); });
  }

 private:
  void SpeedUp(const Ptr<GoCharacterEnemy>& enemy) {
    // A pooled one that comes again has other data.
    if (!enemy || !_faster.insert(enemy->DataEnemy()).second) return;
    int rate = enemy->IsBoss() ? Row().Param2 : Row().Param1;
    LogTrace("{} apply {}", enemy->Host().Name(), rate);
    // The amount is fixed now and undone as it is. A speed of 4 and a rate of 0.25 add 1, and
    // release takes off 1 even if the speed is different by then. An enemy that is gone is left
    // out.
    float speed = enemy->Status()->MoveSpeed() * Rate(rate);
    enemy->Status()->ApplyMoveSpeedUp(speed);
    UndoAtRelease([faster = LifePtr(*enemy), speed] {
      if (faster) faster->Status()->ApplyMoveSpeedUp(-speed);
    });
  }

  // Data of the enemies already made faster. Holding it keeps its address from being used again by
  // new data, which would then look like an enemy done before.
  std::set<Shared<DataCharacterEnemy>> _faster;
};

}  // namespace

HeroSkillKinds PartnerSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {PartnerAttackByTime, OtherTypes, Make<HeroSkillApplyPartnerAttackByTime>},
      {PartnerHealRateUp, OtherSkills, Make<HeroSkillApplyPartnerHealRateUp>},
      {PlayerHitPartnerHeal, OtherSkills, Make<HeroSkillApplyPlayerHitPartnerHeal>},
      {DamageReduceByPartnerDead, OtherSkills, Make<HeroSkillApplyDamageReduceByPartnerDead>},
      {DamageReduceByPartnerHpUnder, OtherSkills, Make<HeroSkillApplyDamageReduceByPartnerHpUnder>},
      {ShareDamage, OtherSkills, Make<HeroSkillApplyShareDamage>},
      {PlayerHitTimeEffect, OtherSkills, Make<HeroSkillApplyPlayerHitTimeEffect>},
      {AllCharacterMoveSpeedUp, OtherTypes, Make<HeroSkillApplyAllCharacterMoveSpeedUp>},
  };
  return kinds;
}

}  // namespace Korvane

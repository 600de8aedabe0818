/*
 * Ties relics to the tag skill: some act when it starts or ends, others shorten its wait, lock it
 * or change its parameters. Apply puts listeners on the hero, the partner or the players. Where a
 * relic has a limit, the listener asks CanActive before it acts and calls AddActiveCount
 * afterwards. Locks, parameter bonuses and speed raises are given back at Release, but the charges
 * for auto tags go only with TakeBack.
 */
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/stage/stage_manager.h"
#include "battle/stage/stage_penalty_manager.h"
#include "data/run/data_stage_penalty.h"
#include "data/run/data_world.h"

namespace Korvane {
namespace {

class HeroSkillApplyEnemyKillTagCooltimeReduce final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(Battle().EnemyManager->OnEnemyDieBefore, [this](const Ptr<GoCharacterEnemy>& enemy) {
      // Event monsters neither shorten the wait nor use up the limit.
      if (!CanActive() || enemy->DataEnemy()->IsEventMonster) return;
      _hero->StatusHero->TagCooltimeReduce(Rate(Row().Param1));
      AddActiveCount();
    });
  }
};

// From the hero who comes into play, at its partner or around itself.
class HeroSkillApplyTagSkillMissile final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto script = std::make_shared<DataMissileScript>(Row().SkillId);
    auto damage = RelicDamage(E_HeroAttackType::TagSkill);
    // Shooter, script and damage are made once and live in the listener. MeasureAttack can still
    // bring the damage up to date, and the positions are read at the moment of the shot.
    Listen(hero.OnTagSkill, [this, shooter = MakeShooter(), script, damage] {
      auto* partner = Partner();
      // A Param1 of 0 aims at the partner, any other at the hero itself, but without a partner
      // there is no shot in either case.
      if (!partner || !CanActive()) return;
      shooter
          ->ShootAsync({.ShootPos = _hero->Position() + BattleManager::DefaultShootPosUp,
                        .Direction = _hero->Host().Forward(),
                        .MissileScript = script,
                        .DamageParameter = damage,
                        .TargetPos = (Row().Param1 == 0 ? partner : _hero.Get())->Position()})
          .Forget();
      AddActiveCount();
    });
  }
};

class HeroSkillApplyTagSkillTimeEffect final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    RegisterEvent(&hero, Row().SkillId);
    if (!Row().SkillId2.empty()) RegisterEvent(Partner(), Row().SkillId2);
  }

 private:
  // A missing target or time effect just means no listener. Both registrations share the handler's
  // one count: with a limit of 3, two ends of the hero's tag skill and one of the partner's use it
  // up.
  void RegisterEvent(Ptr<GoCharacterHero> target, const std::string& key) {
    auto effect = target ? MakeTimeEffect(key, Data->Level) : nullptr;
    if (!effect) return;
    // The attack of the one who gets the effect, as it was at Apply.
    effect->CustomValueByExternal = target->StatusHero->Atk();
    Listen(target->OnTagSkillEnd, [this, target, effect] {
      if (!CanActive()) return;
      target->ApplyTimeEffect(effect);
      AddActiveCount();
    });
  }
};

// Each tag skill makes both heroes stronger.
class TagCountSkill : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    _partnerHero = Partner();
    Listen(hero.OnTagSkill, [this] {
      if (!CanActive()) return;
      OnActive();
      AddActiveCount();
      if (!_partnerHero) return;
      // The partner's handler of this type counts along, so one limit covers both heroes: at a
      // limit of 5, three tags by one and two by the other leave none for either.
      if (auto same = _partnerHero->HeroSkillManager->GetHeroSkillApplyHandlerByType(Data->SkillType))
        same->AddActiveCount();
    });
  }

 protected:
  virtual void OnActive() = 0;
  void ForBoth(const std::function<void(CharacterStatusHero&)>& action) const {
    // Either may be gone by now, and then just the other gets the change.
    for (auto& hero : {_hero, _partnerHero})
      if (hero) action(*hero->StatusHero);
  }

 private:
  LifePtr<GoCharacterHero> _partnerHero;
};

class HeroSkillApplyTagCountAttackUp final : public TagCountSkill {
  void OnActive() override {
    // Rounded up, so a small rate still gives something: 0.03 of 150 is 4.5 and becomes 5. The
    // partner gets this number too, not one from its own attack.
    int gain = MathfExt::RoundUpToInt(Rate(Row().Param1) * static_cast<float>(_hero->DataHero->Atk()));
    ForBoth([gain](CharacterStatusHero& status) {
      status.ApplyAttackUp(E_HeroAttackType::Normal, gain);
      status.ApplyAttackUp(E_HeroAttackType::Charge, gain);
    });
    AttachEffectAsync(_hero, false).Forget();
  }
};

class HeroSkillApplyTagCountMoveSpeedUp final : public TagCountSkill {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    TagCountSkill::Apply(hero, isFirstApply);
    _step = hero.StatusHero->BaseMoveSpeed() * Rate(Row().Param1);
  }
  void Release() override {
    // Listening ends first, so no tag can add speed after the total is taken back. Three steps of
    // 0.2 make 0.6; Add then takes 0.6 from both heroes and leaves the total at 0.
    TagCountSkill::Release();
    Add(-_totalSpeedUp);
  }

 private:
  void OnActive() override { Add(_step); }
  void Add(float speed) {
    ForBoth([speed](CharacterStatusHero& status) { status.ApplyMoveSpeedUp(speed); });
    _totalSpeedUp += speed;
  }

  float _step = 0, _totalSpeedUp = 0;
};

// The hero who has just gone may sooner come again.
class HeroSkillApplyTagCoolReduceByTagSkill final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto* partner = Partner();
    if (!partner) return;
    Listen(partner->OnTagSkillEnd, [this] {
      // The roll comes last, and a failed one doesn't use up the limit.
      if (!CanActive() || !Roll(Row().Param2)) return;
      _hero->StatusHero->TagCooltimeReduce(Rate(Row().Param1));
      AddActiveCount();
    });
  }
};

// Stronger, but no tags.
class HeroSkillApplyTagLockWithStatus final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // Release unlocks without asking, so Apply and Release must come in pairs.
    Players().TagSkillLock();
    GiveStatusSkills(Row().SkillId, isFirstApply);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    Players().TagSkillUnlock();
  }
};

class HeroSkillApplyTagSkillStatus final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.ApplyTagSkillParamBonus(Row().SkillId, Row().Param1);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) _hero->RemoveTagSkillParamBonus(Row().SkillId, Row().Param1);
  }
};

// The partner jumps in for a dying hero. Until somebody comes back to life, there are no more tags then.
class HeroSkillApplyAutoTag final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // The charges are kept in the hero's data, beyond this handler, so later applies mustn't add
    // them again.
    if (isFirstApply) AddCharges(&DataCharacterHero::AutoTagCount, Row().Param1);
    Listen(Players().OnAutoTag, [] { LockTags(); });
    Listen(Players().OnRevive, [] { Battle().Stage->PenaltyManager->ReleaseByName(TagLockPenaltyName); });
  }
  void TakeBack() const override {
    HeroSkillApplyHandler::TakeBack();
    AddCharges(&DataCharacterHero::AutoTagCount, -Row().Param1);
  }

 private:
  static constexpr const char* TagLockPenaltyName = "TagLockForHeroSkill";

  // Once, however many such relics both heroes have.
  static void LockTags() {
    auto isLock = [](auto& penalty) { return penalty->Master->Key == TagLockPenaltyName; };
    // The handlers of both heroes hear the same event; the second finds the penalty of the first
    // and stops.
    if (std::ranges::any_of(Battle().DataWorld->StagePenalties(), isLock)) return;
    auto penalty = DataStagePenaltyGroup(TagLockPenaltyName, 0).Pick();
    if (!penalty) return LogError("Penalty pick null in : {}", TagLockPenaltyName);
    penalty->SetReleaseRoomCount(99, E_StageEventType::Relic);
    Battle().Stage->PenaltyManager->Apply(penalty);
  }
};

}  // namespace

HeroSkillKinds TagSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {EnemyKillTagCooltimeReduce, OtherSkills, Make<HeroSkillApplyEnemyKillTagCooltimeReduce>},
      {TagSkillMissile, OtherSkills, Make<HeroSkillApplyTagSkillMissile>},
      {TagSkillTimeEffect, OtherSkills, Make<HeroSkillApplyTagSkillTimeEffect>},
      {TagCountAttackUp, OtherSkills, Make<HeroSkillApplyTagCountAttackUp>},
      {TagCountMoveSpeedUp, OtherSkills, Make<HeroSkillApplyTagCountMoveSpeedUp>},
      {TagCoolReduceByTagSkill, OtherSkills, Make<HeroSkillApplyTagCoolReduceByTagSkill>},
      {TagLockWithStatus, Any, Make<HeroSkillApplyTagLockWithStatus>},
      {TagSkillStatus, Any, Make<HeroSkillApplyTagSkillStatus>},
      {AutoTag, Any, Make<HeroSkillApplyAutoTag>},
  };
  return kinds;
}

}  // namespace Korvane

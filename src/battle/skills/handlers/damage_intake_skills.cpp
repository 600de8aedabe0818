#include "battle/driver/battle_camera.h"
#include "battle/driver/battle_time_scale_controller.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/skills/hero_skill_apply_ignore_damage.h"
#include "data/skills/data_damage_reduce.h"
#include "data/skills/data_monster_damage_bonus.h"

namespace Korvane {
namespace {

class HeroSkillApplyDamageReduce final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    for (auto& reduce : DataDamageReduceGroup(Row().SkillId).Datas)
      hero.AddDamageReduce(std::make_shared<DataDamageReduce>(reduce));
  }
};

class HeroSkillApplyMonsterDamageBonus final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto row = MonsterDamageBonusMaster::GetOrDefault(Row().SkillId);
    if (!row) return LogError("Damage bonus not found : {}", Row().SkillId);
    _data = std::make_shared<DataMonsterDamageBonus>(row);
    hero.ApplyMonsterDamageBonus(_data);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero && _data) _hero->RemoveMonsterDamageBonus(_data);
  }

 private:
  std::shared_ptr<DataMonsterDamageBonus> _data;
};

class HeroSkillApplyIgnoreDotDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.SetIgnoreDotDamage(std::string(Row().SkillId), true);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) _hero->SetIgnoreDotDamage(std::string(Row().SkillId), false);
  }
};

class HeroSkillApplyIgnoreMoveSpeedDown final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.IgnoreMoveSpeedDown = true;
  }
};

// The first hit of the room does nothing, whoever of the party it meets.
class HeroSkillApplyIgnoreFirstDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (!IsMainHero()) return;
    static int lastKey = 0;
    int key = ++lastKey;
    for (auto& member : Players().Heroes())
      member->AddInterruptDamage(key, [key](ICollisionAttacker&) {
        // This very function goes with the first removal.
        int used = key;
        for (auto& other : Players().Heroes())
          if (other) other->RemoveInterruptDamage(used);
        return true;
      });
  }
};

// Bodies of enemies do the same harm always.
class HeroSkillApplyFixedBodyAttackDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    hero.SetIgnoreDamageType(E_DamageType::BodyAttack, true);
    Listen(hero.CollisionHandler()->OnCollisionDamageEvent, [this](ICollisionAttacker* attacker) {
      auto damage = attacker->DamageParam();
      if (!_hero->IsActive() || !damage || !damage->IsDamageType(E_DamageType::BodyAttack)) return;
      _hero->DamageByManual(std::make_shared<DamageParameter>(E_DamageType::BodyAttack, Row().Param1,
                                                              &attacker->AttackerObject()));
      _hero->ProcessBodyAttackKnockBack(*attacker);
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero) _hero->SetIgnoreDamageType(E_DamageType::BodyAttack, false);
  }
};

// Saves one of the heroes once in a room.
class HeroSkillApplyHpUnderInvincible final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.StatusHero->OnUpdateHp, [this](const CharacterStatus::HpParam& hp) {
      if (IsActivated || hp.Rate > Rate(Row().Param1)) return;
      auto effect = MakeTimeEffect(Row().SkillId, 1, false, "Time effect master not found : ");
      if (!effect) return;
      IsActivated = true;
      _hero->ApplyTimeEffect(effect);
      auto* partner = Partner();
      if (!partner) return;
      auto same = partner->HeroSkillManager->GetHeroSkillApplyHandlerByType(Data->SkillType);
      if (auto* handler = dynamic_cast<HeroSkillApplyHpUnderInvincible*>(same.get()))
        handler->IsActivated = true;
    });
  }
  bool IsActivated = false;
};

class HeroSkillApplyReduceEnemyMissileSpeed final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    if (IsControlHero()) Battle().EnemyManager->SetGlobalMissileSpeedModifier(-Row().Param1);
  }
};

// A hit slows the enemies down, and the world looks strange meanwhile.
class HeroSkillApplyTimeStopByDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.OnDamage, [this](const std::shared_ptr<DamageInfo>& damage) {
      auto is = [&](E_DamageType type) {
        return std::ranges::find(damage->DamageTypes, type) != damage->DamageTypes.end();
      };
      if (!_hero->IsActive() || damage->Damage <= 0 || !CanActive()) return;
      if (is(E_DamageType::Missile) || is(E_DamageType::MeleeMissile) || is(E_DamageType::BodyAttack))
        StopTime();
    });
  }

 private:
  void StopTime() {
    AddActiveCount();
    float seconds = Rate(Row().Param1);
    Battle().TimeScale->SetTimeScale(E_Team::Enemy, Rate(Row().Param2), seconds);
    auto camera = Battle().Camera;
    if (!camera) return;
    camera->SetPostLut(true);
    Timer(seconds, Clock::Unscaled).Subscribe([camera] { camera->SetPostLut(false); }).AddTo(*camera);
  }
};

}  // namespace

HeroSkillKinds DamageIntakeSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {DamageReduce, OtherSkills, Make<HeroSkillApplyDamageReduce>},
      {MonsterDamageBonus, OtherSkills, Make<HeroSkillApplyMonsterDamageBonus>},
      {IgnoreDotDamage, OtherSkills, Make<HeroSkillApplyIgnoreDotDamage>},
      {IgnoreMoveSpeedDown, OtherTypes, Make<HeroSkillApplyIgnoreMoveSpeedDown>},
      {IgnoreDamage, OtherSkills, Make<HeroSkillApplyIgnoreDamage>},
      {IgnoreFirstDamage, OtherSkills, Make<HeroSkillApplyIgnoreFirstDamage>},
      {FixedBodyAttackDamage, OtherSkills, Make<HeroSkillApplyFixedBodyAttackDamage>},
      {HpUnderInvincible, OtherSkills, Make<HeroSkillApplyHpUnderInvincible>},
      {ReduceEnemyMissileSpeed, OtherSkills, Make<HeroSkillApplyReduceEnemyMissileSpeed>},
      {TimeStopByDamage, OtherTypes, Make<HeroSkillApplyTimeStopByDamage>},
  };
  return kinds;
}

}  // namespace Korvane

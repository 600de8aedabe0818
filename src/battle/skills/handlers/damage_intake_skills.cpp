/*
 * Skill handlers that change what a hit does to the hero: reducing it, ignoring it, replacing it
 * or answering low hit points with an effect. Most register something with the hero in Apply under
 * a key or a shared pointer and use the same one to remove it at release. Two of them look beyond
 * their own hero: one guards the whole party with a single key, the other marks the partner's
 * handler as used. The function at the end ties these and two handlers from other headers to their
 * skill types.
 */
#include "battle/room/battle_camera.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/skills/hero_skill_apply_ignore_damage.h"
#include "battle/skills/hero_skill_apply_revive.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/skills/data_damage_reduce.h"
#include "data/skills/data_monster_damage_bonus.h"

namespace Korvane {
namespace {

class HeroSkillApplyDamageReduce final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    for (auto& reduce : DataDamageReduceGroup(Row().SkillId).Datas) {
      // Each entry gets its own object, and its undo step holds the same pointer, so release
      // removes exactly the entries added here.
      auto entry = std::make_shared<DataDamageReduce>(reduce);
      hero.AddDamageReduce(entry);
      UndoAtRelease([this, entry] { _hero->RemoveDamageReduce(entry); });
    }
  }
};

class HeroSkillApplyMonsterDamageBonus final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto row = MonsterDamageBonusMaster::GetOrDefault(Row().SkillId);
    // Without a row _data stays null, and Release then has nothing to remove.
    if (!row) return LogError("Damage bonus not found : {}", Row().SkillId);
    _data = std::make_shared<DataMonsterDamageBonus>(row);
    hero.ApplyMonsterDamageBonus(_data);
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    if (_hero && _data) _hero->RemoveMonsterDamageBonus(_data);
  }

 private:
  Shared<DataMonsterDamageBonus> _data;
};

class HeroSkillApplyIgnoreDotDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // The skill's id is the key, so Release must pass the same one to switch off just this entry.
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
    // Only the main hero's handler sets the guard, for all heroes at once. Otherwise a party could
    // get one for each hero.
    if (!IsMainHero()) return;
    // Counts through all rooms, so each use of the skill gets a new key and one guard can't lift
    // another.
    static int lastKey = 0;
    int key = ++lastKey;
    UndoAtRelease([key] { Lift(key); });
    for (auto& member : Players().Heroes())
      member->AddInterruptDamage(key, [key](ICollisionAttacker&) {
        Lift(key);
        return true;
      });
  }

 private:
  // Runs at the hit and again at release, so the same key may be lifted twice. It is static and
  // needs only the key, which lets the callbacks work without the handler.
  static void Lift(int key) {
    for (auto& member : Players().Heroes())
      if (member) member->RemoveInterruptDamage(key);
  }
};

// Bodies of enemies always strike with the same attack.
class HeroSkillApplyFixedBodyAttackDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // The usual body damage is switched off, and the listener below deals a fixed Param1 in its
    // place.
    hero.SetIgnoreDamageType(E_DamageType::BodyAttack, true);
    Listen(hero.CollisionHandler()->OnCollisionDamageEvent, [this](ICollisionAttacker* attacker) {
      auto damage = attacker->DamageParam();
      // DamageByManual is called from here directly, so the reasons not to be hurt are checked by
      // hand first.
      if (!_hero->IsActive() || _hero->IsInvincibility()) return;
      if (!damage || !damage->IsDamageType(E_DamageType::BodyAttack)) return;
      if (IsSafeByEffect()) return;
      _hero->DamageByManual(std::make_shared<DamageParameter>(E_DamageType::BodyAttack, Row().Param1,
                                                              &attacker->AttackerObject()));
      // The blow may have killed the hero, and the dead aren't knocked back.
      if (!_hero->IsDie()) _hero->ProcessBodyAttackKnockBack(*attacker);
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    // Not simply false: while an IgnoreMelee effect is running, bodies must stay ignored after
    // this skill has gone.
    if (_hero) _hero->SetIgnoreDamageType(E_DamageType::BodyAttack, IsSafeByEffect());
  }

 private:
  // An effect may keep bodies off him altogether.
  bool IsSafeByEffect() const {
    return std::ranges::any_of(_hero->TimeEffect()->CurrentEffects(), [](auto& effect) {
      return effect->Data->EffectType == E_TimeEffect::IgnoreMelee;
    });
  }
};

// Saves one of the heroes once in a room.
class HeroSkillApplyHpUnderInvincible final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.StatusHero->OnUpdateHp, [this](const CharacterStatus::HpParam& hp) {
      // Hit points are also told on the way into a room, when a waiting hero is healed, and those of the dead.
      if (IsActivated || !CanActive() || !_hero->IsActive() || hp.Rate > Rate(Row().Param1)) return;
      auto effect = MakeTimeEffect(Row().SkillId, 1, false, "Time effect master not found : ");
      // A missing effect doesn't use up the one chance.
      if (!effect) return;
      // Set before the effect is applied, so an update of hit points caused by it can't get in a
      // second time.
      IsActivated = true;
      _hero->ApplyTimeEffect(effect);
      auto* partner = Partner();
      if (!partner) return;
      // The partner may carry the same skill. Marking its handler too makes this once for both
      // heroes, not once for each.
      auto same = partner->HeroSkillManager->GetHeroSkillApplyHandlerByType(Data->SkillType);
      if (auto* handler = dynamic_cast<HeroSkillApplyHpUnderInvincible*>(same.get()))
        handler->IsActivated = true;
    });
  }
  bool IsActivated = false;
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
      {Revive, Any, Make<HeroSkillApplyRevive>},
      {HpUnderInvincible, OtherSkills, Make<HeroSkillApplyHpUnderInvincible>},
  };
  return kinds;
}

}  // namespace Korvane

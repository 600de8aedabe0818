/*
 * Makes skills act when the hero's missiles strike or when an enemy takes damage. Apply works out
 * fixed values and registers a listener, which later tests each hit and changes the hero or the
 * enemy. Attack gained this way is kept in a running total, and Release takes it off again.
 * HitSkills ties the handlers to their skill types.
 */
#include "battle/missiles/go_missile_base.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "engine/core/random.h"

namespace Korvane {
namespace {

// Grows with every hit.
class HeroSkillApplyEnemyHitAttackUp final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto attack = static_cast<float>(hero.DataHero->Atk());
    // Both amounts come from the attack at this moment and stay fixed. With 101 attack and rates
    // of 0.05 and 0.12, a step is 6 and the limit 13.
    int step = MathfExt::RoundUpToInt(Rate(Row().Param1) * attack);
    int max = MathfExt::RoundUpToInt(Rate(Row().Param2) * attack);
    Listen(hero.MissileShooter()->OnHitCharacter, [this, step, max](const MissileShooter::Contact& hit) {
      // The limit is tested before the step is added, so the last step may pass it: 12 is under
      // 13, and the next hit brings 18.
      if (_hero->IsDie() || !hit.Missile || _attackUpTotal >= max) return;
      if (Row().SkillId != "All" && Row().SkillId != EnumName(hit.Missile->Data()->AttackType)) return;
      _hero->StatusHero->ApplyAttackUp(step);
      _attackUpTotal += step;
    });
  }
  void Release() override {
    HeroSkillApplyHandler::Release();
    // The total is set to zero as it is read, so a second Release takes off nothing.
    if (_hero) _hero->StatusHero->ApplyAttackUp(-std::exchange(_attackUpTotal, 0));
  }

 private:
  int _attackUpTotal = 0;
};

// The first normal hit may kill. Each enemy takes that chance once.
class HeroSkillApplyEnemyHitInstantKill final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.MissileShooter()->OnHitCharacter, [this](const MissileShooter::Contact& hit) {
      auto* enemy = dynamic_cast<GoCharacterEnemy*>(hit.Character.Get());
      if (!enemy || !hit.Missile || hit.Missile->Data()->AttackType != DataMissile::E_AttackType::Normal)
        return;
      // The order matters. An enemy that ignores damage leaves here unmarked, while another is
      // marked before the roll, so a failed roll is final. The mark is in the enemy's data and
      // also holds for a second skill of this kind.
      if (enemy->IgnoreHitDamage || enemy->IgnoreDotDamage ||
          std::exchange(enemy->DataEnemy()->IgnoreInstantKill, true) || enemy->IsDie())
        return;
      // The chance is in thousandths: with 50, rolls 0 to 49 kill.
      if (Random::Range(0, 1000) >= Row().Param1) return;
      AttachEffectAsync(enemy, false).Forget();
      enemy->Status()->InstantKill();
    });
  }
};

class HeroSkillApplyEnemyHitTimeEffect final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    auto effect = MakeTimeEffect(Row().SkillId, Data->Level);
    if (!effect) return;
    auto type = TryParseEnum<E_DamageType>(Row().SkillId2).value_or(E_DamageType::Unknown);
    Listen(Battle().EnemyManager->OnDamage, [this, effect, type](const EnemyManager::EnemyDamage& hit) {
      if (!IsControlHero() || !CanActive() || (type != E_DamageType::Unknown && !hit.Damage->Is(type)))
        return;
      // The cooldown is asked last, so that a hit refused above can't use it up. Zero means no
      // cooldown.
      if (Row().Param1 != 0 && !PassStrictCooltime(Rate(Row().Param1))) return;
      if (Row().Param2 != 1)
        _hero->ApplyTimeEffect(effect);
      else if (hit.Enemy)
        hit.Enemy->ApplyTimeEffect(effect);
      AddActiveCount();
    });
  }
};

}  // namespace

HeroSkillKinds HitSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {EnemyHitAttackUp, Any, Make<HeroSkillApplyEnemyHitAttackUp>},
      {EnemyHitInstantKill, Any, Make<HeroSkillApplyEnemyHitInstantKill>},
      {EnemyHitTimeEffect, OtherSkills, Make<HeroSkillApplyEnemyHitTimeEffect>},
  };
  return kinds;
}

}  // namespace Korvane

/*
 * Slows enemies down, either their missiles or, after a hit on the hero, their whole team for a
 * while. The first is set in Apply. The second listens for damage and, if the hit qualifies,
 * changes the enemy time scale and the look of the camera for the same number of seconds.
 */
#include "battle/room/battle_camera.h"
#include "battle/room/battle_time_scale_controller.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/skills/handlers/hero_skill_family.h"
#include "battle/skills/hero_skill_apply_ignore_damage.h"
#include "battle/skills/hero_skill_apply_revive.h"
#include "data/skills/data_damage_reduce.h"
#include "data/skills/data_monster_damage_bonus.h"

namespace Korvane {

namespace {

class HeroSkillApplyReduceEnemyMissileSpeed final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    // There is one modifier for all enemy missiles, so just the controlled hero's handler sets it.
    if (IsControlHero()) Battle().EnemyManager->SetGlobalMissileSpeedModifier(-Row().Param1);
  }
};

// A hit slows the enemies down, and the world looks strange meanwhile.
class HeroSkillApplyTimeStopByDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override {
    HeroSkillApplyHandler::Apply(hero, isFirstApply);
    Listen(hero.OnDamage, [this](const std::shared_ptr<DamageInfo>& damage) {
      auto is = [&](E_DamageType type) { return damage->Is(type); };
      if (!_hero->IsActive() || damage->Damage <= 0 || !CanActive()) return;
      // Damage of other types passes without using up the limit.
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
    // Unscaled, so that slowed time doesn't stretch the wait. Tied to the camera, so nothing is
    // called on one that is gone.
    Timer(seconds, Clock::Unscaled).Subscribe([camera] { camera->SetPostLut(false); }).AddTo(*camera);
  }
};

}  // namespace

HeroSkillKinds TimeStopSkills() {
  using enum E_HeroSkillType;
  using enum SkillOverlap;
  static const HeroSkillKind kinds[] = {
      {ReduceEnemyMissileSpeed, OtherSkills, Make<HeroSkillApplyReduceEnemyMissileSpeed>},
      {TimeStopByDamage, OtherTypes, Make<HeroSkillApplyTimeStopByDamage>},
  };
  return kinds;
}

}  // namespace Korvane

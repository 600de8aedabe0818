#pragma once

#include "battle/skills/handlers/hero_skill_family.h"

namespace Korvane {

// Acts with every so many normal attacks of its hero. It gives no status skills and no penalty.
class HeroSkillApplyNormalAttackCountBase : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool) override {
    _hero = &hero;
    Listen(hero.OnNormalAttackStart, [this](const GoCharacterHero::AttackStart& attack) {
      if (!CanActive() || ++_count < Row().Param1) return;
      _count = 0;
      OnActive(attack.ShootPosition);
      AddActiveCount();
    });
  }

 protected:
  virtual void OnActive(glm::vec3 position) {}

 private:
  int _count = 0;
};

}  // namespace Korvane

#pragma once

#include <span>

#include "battle/skills/hero_skill_apply_handler.h"

namespace Korvane {

// Now and then a hit of some kinds does nothing to the hero.
class HeroSkillApplyIgnoreDamage final : public HeroSkillApplyHandler {
 public:
  void Apply(GoCharacterHero& hero, bool isFirstApply) override;
  // Whether it may do so with a hit of these types.
  bool ApplyIgnoreDamage(std::span<const E_DamageType> damageTypes) const;

 private:
  std::vector<E_DamageType> _applyDamageTypes;
};

}  // namespace Korvane

#pragma once

#include <span>

#include "battle/skills/hero_skill_apply_handler.h"
#include "data/enums/game_enums.h"

namespace Korvane {

// Now and then a hit of some kinds does nothing to the hero.
class HeroSkillApplyIgnoreDamage final : public HeroSkillApplyHandler {
 public:
  bool ApplyIgnoreDamage(std::span<const E_DamageType> damageTypes) const;
};

}  // namespace Korvane

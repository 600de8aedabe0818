#include "battle/skills/hero_skill_apply_ignore_damage.h"

namespace Korvane {

bool HeroSkillApplyIgnoreDamage::ApplyIgnoreDamage(std::span<const E_DamageType>) const {
  throw std::logic_error("not built yet");
}

}  // namespace Korvane

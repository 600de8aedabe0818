/*
 * Reads the damage type names in the skill's id text into a list when the skill is applied, then
 * answers whether a hit has at least one of them. It makes no roll itself.
 */
#include "battle/skills/hero_skill_apply_ignore_damage.h"

#include "engine/core/text.h"

namespace Korvane {

void HeroSkillApplyIgnoreDamage::Apply(GoCharacterHero& hero, bool isFirstApply) {
  HeroSkillApplyHandler::Apply(hero, isFirstApply);
  _applyDamageTypes.clear();
  // A name that can't be read becomes Unknown and isn't dropped.
  for (auto& name : Split(Row().SkillId, ';'))
    _applyDamageTypes.push_back(TryParseEnum<E_DamageType>(name).value_or(E_DamageType::Unknown));
}

bool HeroSkillApplyIgnoreDamage::ApplyIgnoreDamage(std::span<const E_DamageType> damageTypes) const {
  return std::ranges::any_of(_applyDamageTypes, [&](E_DamageType type) {
    return std::ranges::find(damageTypes, type) != damageTypes.end();
  });
}

}  // namespace Korvane

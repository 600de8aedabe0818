/*
 * Describes each kind of skill as a row of its type, its overlap rule and a function that makes
 * its handler, and declares one function for each family that returns such rows. A span doesn't
 * own them, so a family's rows must live longer than the call that returns them.
 */
#pragma once

#include <span>

#include "battle/skills/hero_skill_apply_handler.h"

namespace Korvane {

// What a skill bears beside it on the same hero.
enum class SkillOverlap { Any, OtherSkills, OtherTypes };

struct HeroSkillKind {
  E_HeroSkillType Type;
  SkillOverlap Overlap;
  Shared<HeroSkillApplyHandler> (*Make)();
};
using HeroSkillKinds = std::span<const HeroSkillKind>;

// The arguments are part of the template, so each instantiation is a plain function without
// parameters, and its address fits HeroSkillKind::Make.
template <class T, auto... Args>
Shared<HeroSkillApplyHandler> Make() {
  return std::make_shared<T>(Args...);
}

// Each family of skills in its own file.
HeroSkillKinds StatSkills();
HeroSkillKinds DamageIntakeSkills();
HeroSkillKinds WeaponSkills();
HeroSkillKinds ConditionalStatSkills();
HeroSkillKinds AttackCountSkills();
HeroSkillKinds EnemyMissileSkills();
HeroSkillKinds HitSkills();
HeroSkillKinds KillSkills();
HeroSkillKinds AttackSkills();
HeroSkillKinds RepeatSkills();
HeroSkillKinds PeriodicalSkills();
HeroSkillKinds RewardSkills();
HeroSkillKinds TimeStopSkills();
HeroSkillKinds GuardianSkills();
HeroSkillKinds CompanionSkills();
HeroSkillKinds PartnerSkills();
HeroSkillKinds DistanceSkills();
HeroSkillKinds RoomSkills();
HeroSkillKinds RunCountSkills();
HeroSkillKinds HealSkills();
HeroSkillKinds TagSkills();

}  // namespace Korvane

/*
 * Defines skill families that have no handlers: the macro turns a name into a function that
 * returns an empty list, so callers can ask them like the others.
 */
#include "battle/skills/hero_skill_kinds.h"

namespace Korvane {
#define NONE(family) \
  HeroSkillKinds family() { return {}; }
NONE(StatSkills)
NONE(DamageIntakeSkills)
NONE(WeaponSkills)
NONE(ConditionalStatSkills)
NONE(AttackCountSkills)
NONE(EnemyMissileSkills)
NONE(HitSkills)
NONE(KillSkills)
NONE(AttackSkills)
NONE(RepeatSkills)
NONE(GuardianSkills)
NONE(CompanionSkills)
NONE(PartnerSkills)
NONE(DistanceSkills)
NONE(RoomSkills)
NONE(RunCountSkills)
NONE(HealSkills)
NONE(TagSkills)
}  // namespace Korvane

#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Korvane {

ENUM(E_Team, Enemy, Player, Neutral);
ENUM(E_TargetForAI, Player, Enemy, PlayerMain, PlayerSub, CurrentTarget);
// A grid of the room to find paths on.
ENUM(E_PathGraphType, Default, Four, Large, PlayerAuto);
// What ends a walk to somewhere.
ENUM(E_MoveStopTypeForAI, DistanceOrTime, Distance, Time);
ENUM(E_HeroAttackType, Normal, Charge, TagSkill);
// For heroes who fight from near, from afar, or for all.
ENUM(E_RelicRangeType, Close_Range = 1, Long_Range, Common);
ENUM(E_TimeEffectCcType, Stun, Airborne, Freeze, Snare, Confusion);
ENUM(E_DotDamageType, Fire, Poison, Lightning, All);
ENUM(E_FieldDropType, All, Soul, Heal, Objective, Gold, FieldDrop);
ENUM(E_DamageTextType, Damage, Critical, Heal, Evasion, Hit, Immune);
ENUM(E_AnimationTrigger, Attack1, Attack2, Attack3, ChargeAttack, TagSkill, Dead, Damage, Get, Win, HangOn,
     ChangeWeapon);

}  // namespace Korvane

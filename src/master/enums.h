/*
 * Gives names to rarities and configuration keys that the master rows hold as text, so that code
 * can use enumerators instead of string literals.
 */
#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Korvane {

// Counting starts at 1, so N is 1, LR is 6, and 0 is no rarity.
ENUM(Rarity, N = 1, R, SR, SSR, UR, LR);
// GlobalConfigMaster looks up rows by these names, so renaming one changes the key it asks for.
ENUM(E_GlobalConfig, FieldDropProbEnemy, FieldDropProbBoss, TakeDamageInvincibilityTime,
     EnemyMissileKnockBack, MaxEvasionMissile, MaxEvasionMelee, EnemyColliderRadius, GoblinTime,
     HeroFakeAngle, ReduceDamageStopRate, MaxReduceDamageStopRate, ReduceDamageStopResetTime, WorldResetTime,
     MaxStamina, ChargingTime_Stamina, ShopCoinChargeFormula, HeroBodyDamageKnockBack, ContinueTime,
     ContinueMoonstone, SubWorldPlayCountMax, SubWorldRecoveryGem, SubWorldRecoveryLimitCount,
     PlayerDamageStopTime, PlayerDamageStopTimeByTrap, HealKit, BossHealDropCount, RenderScaleHigh,
     RenderScaleNormal, RenderScaleLow, TowerRefreshDay, TowerCloseTime, TowerOpenTime,
     TagSkillInvincibilityTimeCommon, TagSkillInvincibilityTimeMovable);

}  // namespace Korvane

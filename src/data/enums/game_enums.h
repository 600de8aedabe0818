/*
 * The vocabulary of battles and menus: directions, stats, skills, effects, missiles, stage rules
 * and settings. The lists hold no logic; code elsewhere switches on them, casts them or looks them
 * up by name. Numbers follow the order unless one is given, so reordering or inserting changes the
 * values of later members, while appending at the end leaves them alone. Many names recur from
 * list to list with other numbers, so a value only makes sense together with its own type.
 */
#pragma once

#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Korvane {

// The order must stay that of the first four members of E_Direction8, because ConvertWorld2DVector
// casts from one to the other.
ENUM(E_Direction4, Up, Down, Left, Right);
ENUM(E_Direction8, Up, Down, Left, Right, LeftUp, RightUp, LeftDown, RightDown);
// Center comes first, so the directions lie one higher than in E_Direction4: Up is 1 here and 0
// there. Conversions go by name, and the four names must stay spelled alike.
ENUM(E_RoomStartPosition, Center, Up, Down, Left, Right);
ENUM(E_ReinforceColor, Blue, Red, Green, Yellow, Orange, Cyan);
// Enable is 0, so turning the value into a bool would read it the wrong way round.
ENUM(E_ButtonType, Enable, Disable);
ENUM(E_CharacterPosition, Bottom, Center, Top);
// E_StatusSkillType has some of the same names under other numbers. AttackSpeed happens to be 5 in
// both, but MoveSpeed is 9 here and 7 there, so a cast can seem to work for one stat and fail for
// the next.
ENUM(E_CharacterStatus, Attack, Hp, Def, Critical, CriticalDamage, AttackSpeed, Hit, Evasion,
     CriticalDamageReduce, MoveSpeed, BossDamageRate, ElementDamageRate, ElementDamageReduce, EvasionMelee,
     EvasionMissile, BattlePower);
// None is 99, not 0: a zeroed value means Fire, and code for "no element" must set None itself. An
// array indexed by element must not be given None.
ENUM(E_ElementType, Fire, Water, Lightning, Neutral, None = 99);
// Grades rise with their number from Normal at 1 to Legendary at 5, so they can be compared with <
// as long as new ones are put in their proper place.
ENUM(E_EquipGrade, Default, Normal, High, Rare, Epic, Legendary);
ENUM(E_InventorySort, Rarity, Level, New);
ENUM(E_MateSort, BattlePower, Level, Grade, New, Id, Revenent);
// The numbers aren't the thresholds. ToKMB tests for None and K_10 by name and treats whatever
// else it gets like K_100, with K from 100000 on.
ENUM(E_NUMBER_SUFFIX_TYPE, None, K_10, K_100 = 10);
ENUM(E_SpineAnimation, Idle_1, Idle_2, Change);
ENUM(E_SubSkillStatus, Open, NotYet, NotOpen);
ENUM(E_UIViewAnimation, EnterScene, LeaveScene, Popup);
ENUM(E_EnemyGrade, Normal, Boss);
ENUM(E_InterfaceDialogueGroup, InventoryRedez, StoryDeath);
// Starts at 1, as E_InterfaceDialogueRepeatType does, so a zeroed value matches no member in
// either.
ENUM(E_InterfaceDialogueType, Touch = 1, Greeting);
ENUM(E_InterfaceDialogueRepeatType, Forever = 1, OnceInRunGame);
ENUM(E_RoomType, Battle, Relic, Special, Tutorial, Boss, Invasion);
// Relic is 2 here but 1 in E_RoomType and in E_BattleSelectRoomType. Cast to the latter, it would
// turn into Pome.
ENUM(E_StageEventType, Pome, DeathCall, Relic);
ENUM(E_BattleSelectRoomType, Battle, Relic, Pome);

ENUM(E_MoveType, Walk, Flying, Fixed);
ENUM(E_CharacterSkillBaseType, Hero, Equip);
ENUM(E_AbilityType, Passive);
ENUM(E_AbilityApplyType, Self, All, Party);
ENUM(E_AbilitySkillType, Status, HeroSkill, MonsterDamageBonus, DamageReduce, UpgradeTagSkill);
ENUM(E_BattlePowerType, None, BattlePowerValue, HP, Attack);
ENUM(E_WeaponAnimationType, Unique, Common);
// The members describe different traits, such as flying, reach, kind and size, so one monster can
// fit several. They are plain numbers and not bits: Sky | Ground is 1 | 2 = 3, which is Melee.
ENUM(E_MonsterType, All, Sky, Ground, Melee, Range, Undead, Plant, Dragon, Gimmick, DefaultSize, LargeSize);
ENUM(E_EnemySpecialSkill, DestroyClone, DestroyRandomClone, DestroyMissile, DestroyExplosion, TimeClone,
     RepeatMissile, DisappearByTime, TagSkillLock, CCIgnore, CounterAttack, ChainCharacter, HpLink,
     RotationAround, BronzeGear, Balrog, CollectFieldDrop, Shield, ShieldByHpRate);
ENUM(E_StatusSkillType, AttackStatus, AttackNormal, AttackTag, AttackCharge, AttackRelicCount, AttackSpeed,
     AttackSpeedRelicCount, MoveSpeed, CriticalStatus, CriticalNormal, CriticalTag, CriticalCharge,
     CriticalDamageStatus, CriticalDamageNormal, CriticalDamageTag, CriticalDamageCharge, MaxHp, RecoveryHpUp,
     HpUpByAttack, AttackUpByHp, ChargeTimeReduce, Evasion, EvasionMissile, EvasionMelee, TagCooltimeReduce,
     ElementDamageRate, ChargeMoveTime, ChargeMovePower, ChargeMoveStopDistance, Def, Hit, BossDamageRate,
     ElementDamage, ElementDamageReduce, CriticalDamageReduce);
// New skills belong at the end, where they leave the existing numbers as they are. Related skills
// are therefore not always neighbours: Guardian is 2, but Guardian_2 is the last member.
ENUM(E_HeroSkillType, Missile, Status, Guardian, EnemyKillTimeEffect, EnemyKillHeal, EnemyKillAttackUp,
     EnemyKillMoveSpeedUp, EnemyKillTagCooltimeReduce, EnemyKillMissileFromTarget, EnemyHitMissile,
     EnemyHitTimeEffect, EnemyHitAttackUp, EnemyHitMissileFromTarget, EnemyHitChainMissileFromTarget,
     TagSkillMissile, TagSkillTimeEffect, TagCountAttackUp, TagCountMoveSpeedUp, TagCoolReduceByTagSkill,
     TagLockWithStatus, ChangeMissile, ChangeWeapon, ShareDamage, AttackCountMissile,
     AttackCountMissileByPartner, AttackCountTimeEffect, AttackCountCriticalUp, AttackProbMissile,
     AttackProbTimeEffect, BattleClearHealSelf, BattleClearHealAll, DamageReduce, MonsterDamageBonus,
     ThornsMissile, ThornsChargeSkill, PartnerAttackByTime, DistanceUnderMoveSpeedUp,
     DistanceUnderMoveSpeedDown, DistanceUnderAttackUp, DistanceUnderAttackDown, AllCharacterMoveSpeedUp,
     MaxHpUpWithHeal, Levitation, TimeStopByDamage, IgnoreDotDamage, DotDamageUp, RoomEnterGetCoin,
     RoomEnterTimeEffect, RoomEnterReviveHeal, CoinOverAttackSpeedUp, CoinOverMoveSpeedUp,
     DistanceUnderMissileByPartner, DistanceUnderMissile, DistanceUnderExplosionByPartner,
     DistanceUnderNotExistEnemyAttackSpeedUp, DamageReduceByPartnerDead, DamageReduceByPartnerHpUnder,
     ChangeRelicProbMainTable, FixedBodyAttackDamage, SyncNormalAttack, SyncChargeAttack,
     RoomEnterShieldBreak, RoomEnterTimeEffectEnemy, SummonPet, IgnoreMoveSpeedDown, SanctuaryHeal,
     EventRoomEnterHeal, DropHealByTrapDamage, PetAttackUp, VIPTicket, IgnoreFirstDamage, HpUnderAttackUp,
     HpUnderInvincible, HpUnderAttackSpeedUp, HpUnderEvasionUp, RepeatMissileRandomTarget, ChargeMissile,
     PlayerHitTimeEffect, PlayerHitPartnerHeal, AttackUpUntilDamage, MoveSpeedUpUntilDamage, TagSkillStatus,
     PartnerHealRateUp, Revive, AutoTag, HealItemDropRateUp, HealItemDropCountUp, PetMissileBlocker,
     PeriodicalTimeEffect, PeriodicalMissile, EnemyHitInstantKill, NoDamageCountAttackUp,
     NoDamageCountAttackSpeedUp, NoDamageCountCriticalUp, NoDamageCountMaxHpUp, HealObtainCountAttackSpeedUp,
     HealObtainCountMaxHpUp, RelicCountAttackSpeedUp, RelicCountAttackUp, ReduceEnemyMissileSpeed,
     GoldRewardUp, PetEnchantElement, MultipleCharge, ExtraSoul, SoulLevelMaxUp,
     NoDamageRoomEnterTimeEffectEnemy, NoDamageRoomEnterTimeEffectHero, ShootDown, EnemyKillBlackHole,
     NormalAttack, IgnoreDamage, CharacterIllusion, InstantHeal, EnhanceChargeMissile,
     RedirectNormalAttackStart, AddChargeAttack, ChargeAnimationTimeEffect, AttackProbChargeMissile,
     GuardianSpeedUp, Guardian_2);
ENUM(E_HeroTagSkillType, Default, SummonPet, MovingShot, Maid, Army, Army2, Rogue, Guard, Hermit, Courier,
     Tinker, Bard, Pioneer, Enchanter, Writer, Muzzle, Weaver, Tuner, Hornet, Binder, Looter, Nurse, Outsider,
     Demonia, Merry);
ENUM(E_DamageType, Unknown, Missile, MeleeMissile, Trap, GroundTrap, DotDamage, DotDamage_Poison,
     DotDamage_Fire, DotDamage_Lightning, BodyAttack, Boss, ChargeAttack, TagSkill);
// What a reduction applies to, which is wider than E_DamageType: it also has All, groups and kinds
// of monster. The extra members shift the shared ones, so Missile is 2 here and 1 there.
ENUM(E_DamageReduceType, All, Move, Missile, TrapAll, Trap, GroundTrap, DotDamageAll, DotDamage_Poison,
     DotDamage_Fire, DotDamage_Lightning, MonType_Normal, MonType_Champion, MonType_Boss, MonType_Ground,
     MonType_Sky, BodyAttack, MeleeMissile, Boss);

// The first four members have the same numbers as in E_StatusSkillType, then the lists part: 4 is
// MoveSpeed here and AttackRelicCount there.
ENUM(E_TimeEffect, AttackStatus, AttackNormal, AttackTag, AttackCharge, MoveSpeed, Stun, Freeze, Snare, Speed,
     CriticalStatus, CriticalDamage, AttackSpeed, Invincibility, DotDamage, DotHeal, DamageReduce,
     DelayExplosion, ShieldByHpRate, SilenceShootSE, Airborne, SuperArmor, IgnoreMissile, IgnoreMelee,
     EnhanceHeroSkill, CC, Confusion);
// None is 0, so an effect without a category counts as neither beneficial nor harmful.
ENUM(E_TimeEffectCategory, None, Beneficial, Harmful);
ENUM(E_TimeEffectOverlapType, Overwrite, NotAllow, IdOverwrite, IdStackable);
ENUM(E_TimeEffectStatusApplyType, Default, Percent);
ENUM(E_TimeEffectChainSkillCondition, None, StackableMax, DurationEnd);

ENUM(E_MissileLogicType, Linear, Parabola, DirectSelf, DirectTarget, Lazer);
ENUM(E_MissileSpawnPosition, Default, Bottom, Top);
ENUM(E_MissileShootPos, Center, Custom);
// Center is 2 here but 0 in E_MissileShootPos.
ENUM(E_MissileAttachPos, Front, Back, Center);
// Properties of a missile, not effects on a target, even where the names agree: Stun is 11 here
// and 5 in E_TimeEffect.
ENUM(E_MissileSkillType, MissileAddForward, MissileAddBack, MissileAddSide, MissileAddDiagonal,
     MissileAddStrafe, MissileAddDouble, Snowball, KillHp, Explosion, Penetrate, Reflect, Stun, Enchant,
     EnchantTeam, RadiusDamage, TargetHpUnderDamageUp, TargetHpUnderCriticalUp, TargetHpOverDamageUp,
     TargetHpOverCriticalUp, NormalAttackDamageUp, ChargeAttackDamageUp, TagSkillDamageUp,
     ChargeAttackCriticalUp, ChargeAttackTimeEffect, CCDamageUp, DistanceOverDamageUp, DistanceUnderDamageUp,
     SummonPet, AddScale, AddSpeed, AddStartSpeed, ScaleAcceleration, OverlapAttack, DotDamageUp,
     ChampionDamageUp, BossDamageUp, DamageUpByProb, ForceTag, EnemyHitChain, ElementLightning,
     MonsterTypeCriticalUp, MonsterTypeCriticalDamageUp, AddMoveMissile, EnemyHitMissile, AroundEnemyPulling);

ENUM(E_MissionRepeatType, None, Daily, Weekly, Achievement, Guide, Event);
ENUM(E_WorldClearMissionType, StageClear, RoomClear, ChargeAttackUseCount, NoResurrectClear, TagSkillUseCount,
     UntilHitClear, RemainHPClear, UntilTimeClear);
ENUM(E_StagePenaltyType, MoveSpeed, Hp, TagCooltime, ReinforceEnemy, TagLock, ControlDirection4Only, DamageUp,
     ObscureSight, BlockHpBar, Attack, AttackSpeed, AttackRelicCount, HpRelicCount, CriticalRelicCount,
     RoomEnterDamage, DamageUpMonsterType, SoulReduce);
ENUM(E_StageBonusType, DamageReduce, HeroSkill);
ENUM(E_BattleClearConditionType, Default, KillCount, BossKillCount, ProgressKillCount, ReachGoal, Survive,
     Collect, AttackHitCount, ChargeAttackCount, ChargeAttackHitCount, ChargeAttackKillCount, TagCount,
     TagAttackKillCount, WaveBattle, WaveCount);
ENUM(E_ExtraWaveConditionType, Always, CountUnder, Time);
// Boss is set to 4 so that the three steps carry the same numbers as Battle, Relic and Boss in
// E_RoomType. The values 2 and 3 have no name here.
ENUM(E_StepType, Battle, Relic, Boss = 4);
ENUM(E_InvasionSkillType, None, Weapon, HPRecovery, LevelUp);
// Starts at 1, unlike E_RankingRewardType below, where 0 is Rank.
ENUM(E_RankingType, PointStack = 1, Record);
ENUM(E_RankingRewardType, Rank, Percent);
// The value 1 has no name, so looping from Story to SubWorld meets a number that is no member.
ENUM(E_StaminasType, Story, SubWorld = 2);

// Jpn is 22 and Kor 23 in both language enums, so a voice language can be cast to a text language.
// The other way round, Eng has no counterpart. The value 0 is no member, so a zeroed variable
// differs from Invalid.
ENUM(E_Language, Invalid = -1, Eng = 10, Jpn = 22, Kor);
ENUM(E_VoiceLanguage, Invalid = -1, Jpn = 22, Kor);
// Numbers grow as quality falls, from High at 0 to Low at 2, so "at least Middle" is written as <=
// Middle.
ENUM(ResolutionType, High, Middle, Low);
ENUM(PerformanceType, Quality, Default, BatterySave);

}  // namespace Korvane

/*
 * Row layouts for enemies: their base data, reinforced variants, special skills and summons. The
 * structs hold plain columns without checks and inherit their lookups from MasterBase, whose first
 * argument sets the key type and whose second must be the struct itself. EnemyReinforceMaster is
 * looked up by number, the other three by text. Units differ between the tables, so a value can't
 * be carried from one to another without a look at both marks.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// An enemy's base data. Numbered columns such as Attack1 to Attack20 are separate members, not an
// array, so a further slot needs a new column here and a change in the code that reads them.
struct EnemyMaster : MasterBase<std::string, EnemyMaster> {
  // The mark after a column gives its unit: ‰ counts thousandths, so CriticalMin 250 is 25%; %
  // makes AttackSpeedMin 120 mean 120%; 0.01 makes MoveSpeedMin 350 mean 3.5. ShieldRegenWaitTime
  // is a whole number of seconds and can't hold half a second.
  FIELDS((int, id), (NullableString, Key), (NullableString, Prefab), (NullableString, Name),
         (NullableString, Icon), (NullableString, ThumbnailIcon), (NullableString, NameKey), (float, Scale),
         (NullableString, ElementType), (NullableString, MoveType), (NullableString, MoveSound1),
         (NullableString, MoveSound2), (NullableString, Grade), (NullableString, AI),
         (NullableString, MonType1), (NullableString, MonType2), (NullableString, MonType3),
         (NullableString, Attack1), (NullableString, Attack2), (NullableString, Attack3),
         (NullableString, Attack4), (NullableString, Attack5), (NullableString, Attack6),
         (NullableString, Attack7), (NullableString, Attack8), (NullableString, Attack9),
         (NullableString, Attack10), (NullableString, Attack11), (NullableString, Attack12),
         (NullableString, Attack13), (NullableString, Attack14), (NullableString, Attack15),
         (NullableString, Attack16), (NullableString, Attack17), (NullableString, Attack18),
         (NullableString, Attack19), (NullableString, Attack20), (NullableString, SpecialSkill1),
         (NullableString, SpecialSkill2), (NullableString, SummonKey1), (NullableString, SummonKey2),
         (NullableString, SummonKey3), (int, DamgeStopResist), (int, KnockbackResist /*‰*/),
         (int, ShieldHpMin), (int, ShieldHpMax), (int, ShieldRegenSpeedMin), (int, ShieldRegenSpeedMax),
         (int, ShieldRegenWaitTime /*s*/), (int, HpMin), (int, HpMax), (int, AttackMin), (int, AttackMax),
         (int, AttackSpeedMin /*%*/), (int, AttackSpeedMax /*%*/), (int, DefMin), (int, DefMax),
         (int, EvasionMeleeMin /*‰*/), (int, EvasionMeleeMax /*‰*/), (int, EvasionMissileMin /*‰*/),
         (int, EvasionMissileMax /*‰*/), (int, HitMin /*‰*/), (int, HitMax /*‰*/),
         (int, ElementDamageMin /*‰*/), (int, ElementDamageMax /*‰*/), (int, ElementDamageReduceMin),
         (int, ElementDamageReduceMax), (int, CriticalDamageReduceMin), (int, CriticalDamageReduceMax),
         (int, CriticalMin /*‰*/), (int, CriticalMax /*‰*/), (int, CriticalDamageMin /*‰*/),
         (int, CriticalDamageMax /*‰*/), (int, MoveSpeedMin /*0.01*/), (int, MoveSpeedMax /*0.01*/),
         (int, DefaultMoveSpeedForAnimation /*0.01*/), (int, IgnoreShakeByDamage), (float, RotationSpeed),
         (int, IsVehicle), (int, UseCustomCollider), (int, FakeAngle), (float, DamageAnimationTime /*s*/),
         (float, DamageAnimationCooldown /*s*/), (float, PosY), (float, CameraScale))
};

struct EnemyReinforceMaster : MasterBase<int, EnemyReinforceMaster> {
  // Speeds are in ‰ here, unlike in EnemyMaster: a fifth is 200 in this AttackSpeed, but 20 in
  // AttackSpeedMin there. A row has room for three special skills, against two there.
  FIELDS((int, id), (NullableString, Key), (int, ProbWeight), (NullableString, ColorType), (float, Scale),
         (int, AddLevel), (int, Hp /*‰*/), (int, Attack /*‰*/), (int, AttackSpeed /*‰*/),
         (int, MoveSpeed /*‰*/), (int, Def /*‰*/), (int, Critical /*‰*/), (int, CriticalDamage /*‰*/),
         (int, EvasionMelee /*‰*/), (int, EvasionMissile /*‰*/), (int, Hit /*‰*/), (int, ElementDamage /*‰*/),
         (int, ElementDamageReduce /*‰*/), (int, CriticalDamageReduce /*‰*/), (int, AddDamgeStopResist),
         (int, AddKnockbackResist /*‰*/), (NullableString, SpecialSkill1), (NullableString, SpecialSkill2),
         (NullableString, SpecialSkill3))
};

struct EnemySpecialSkillMaster : MasterBase<std::string, EnemySpecialSkillMaster> {
  // TimeValue and Param1 to Param6 carry no unit mark, so their meaning has to be taken from the
  // code that uses the row.
  FIELDS((int, id), (NullableString, Key), (NullableString, SkillType), (NullableString, TargetId),
         (float, TimeValue), (int, Param1), (int, Param2), (int, Param3), (int, Param4), (int, Param5),
         (int, Param6), (NullableString, ActiveEffect), (NullableString, TargetId2))
};

struct EnemySummonMaster : MasterBase<std::string, EnemySummonMaster> {
  // Both delays are in milliseconds, unlike the seconds in EnemyMaster: 1500 here is 1.5 s. A row
  // has room for ten monsters.
  FIELDS((int, id), (NullableString, Key), (NullableString, SpawnEffectSelfStart),
         (NullableString, SpawnEffectSelf), (NullableString, SpawnEffectTarget),
         (int, TargetSummonDelay /*ms*/), (int, MultipleSummonDelay /*ms*/), (NullableString, Monster1),
         (NullableString, Monster2), (NullableString, Monster3), (NullableString, Monster4),
         (NullableString, Monster5), (NullableString, Monster6), (NullableString, Monster7),
         (NullableString, Monster8), (NullableString, Monster9), (NullableString, Monster10))
};

}  // namespace Korvane

/*
 * Row layouts for equipment: its stats per grade, weapon data, charge steps, skills and level
 * costs. EquipMaster and EquipWeaponMaster have their own ids but share the pair of group and
 * grade, so the same two numbers passed to either GetByGroupKey find the stats and the weapon data
 * of one piece. Charge steps belong to a weapon through the text in ChargeSkillGroupKey, which
 * both tables hold. The structs only describe columns; they don't check that a row referred to
 * exists.
 */
#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Equipment at one grade.
struct EquipMaster : MasterBase<int, EquipMaster> {
  // Stats come as Min and Max pairs, both in the same unit. ‰ counts thousandths, so CriticalMin
  // 50 is 5%, while AttackSpeedMin 50 is 50% and MoveSpeedMin 50 is 0.5.
  FIELDS((int, id), (int, GroupKey), (NullableString, Rarity), (int, Grade), (NullableString, EquipType),
         (NullableString, EquipTypeKey), (int, PrivateTarget), (NullableString, Name),
         (NullableString, NameKey), (NullableString, DescKey), (int, LevelGroupKey), (int, MaxLevel),
         (NullableString, Icon), (int, HpMin), (int, HpMax), (int, AttackMin), (int, AttackMax),
         (int, AttackSpeedMin /*%*/), (int, AttackSpeedMax /*%*/), (int, CriticalMin /*‰*/),
         (int, CriticalMax /*‰*/), (int, CriticalDamageMin /*‰*/), (int, CriticalDamageMax /*‰*/),
         (int, MoveSpeedMin /*0.01*/), (int, MoveSpeedMax /*0.01*/), (int, DefMin), (int, DefMax),
         (int, EvasionMeleeMin /*‰*/), (int, EvasionMeleeMax /*‰*/), (int, EvasionMissileMin /*‰*/),
         (int, EvasionMissileMax /*‰*/), (int, HitMin /*‰*/), (int, HitMax /*‰*/), (int, BossDamageMin /*‰*/),
         (int, BossDamageMax /*‰*/), (int, ElementDamageMin /*‰*/), (int, ElementDamageMax /*‰*/),
         (int, ElementDamageReduceMin), (int, ElementDamageReduceMax), (int, CriticalDamageReduceMin),
         (int, CriticalDamageReduceMax), (int, EquipSkillMain1), (int, EquipSkillMain2),
         (int, EquipSkillMain3), (int, ChargeSpeedMin /*%*/), (int, ChargeSpeedMax /*%*/),
         (NullableString, Prefab), (int, SellingPrice))

  // The first row of that group and grade, or null.
  static Row<EquipMaster> GetByGroupKey(int groupKey, int grade) {
    // Needs both columns, since a group can have a row per grade: for group 7, grades 1 and 2 are
    // different rows, each with its own id.
    return First<&EquipMaster::GroupKey, &EquipMaster::Grade>(groupKey, grade);
  }
};

// The weapon data of one weapon row of EquipMaster.
struct EquipWeaponMaster : MasterBase<int, EquipWeaponMaster> {
  FIELDS((int, id), (int, EquipGroupKey), (int, Grade), (NullableString, WeaponType),
         (NullableString, AttackType), (NullableString, Name), (NullableString, AnimationType),
         (NullableString, BaseSkill1), (NullableString, BaseSkill2), (NullableString, BaseSkill3),
         (NullableString, ChargeSkillGroupKey), (int, AttackProp), (float, AttackCooltime),
         (float, DamageStopTime), (int, Knockback), (float, RangeCheck), (int, RangeCheckShow),
         (NullableString, RangeCheckEffect), (NullableString, PrivateDescKey), (int, Param1), (int, Param2))

  // The first row of that group and grade, or null.
  static Row<EquipWeaponMaster> GetByGroupKey(int groupKey, int grade) {
    // The group column is called EquipGroupKey here, but takes the number that EquipMaster has in
    // GroupKey. The table is for weapons, so callers must be ready for null with other equipment.
    return First<&EquipWeaponMaster::EquipGroupKey, &EquipWeaponMaster::Grade>(groupKey, grade);
  }
};

// Charge step of a weapon's charge attack.
struct EquipWeaponChargeMaster : MasterBase<int, EquipWeaponChargeMaster> {
  // Steps of one charge attack share ChargeSkillGroupKey, so that text stands for a set of rows,
  // while id picks a single one.
  FIELDS((int, id), (NullableString, ChargeSkillGroupKey), (float, ChargeTime), (NullableString, MissileId),
         (NullableString, ChargeEndEffect), (NullableString, TimeEfffect), (float, ChargeMoveTime /*s*/),
         (float, ChargeMovePower), (float, ChargeMoveEnemyStopDistance),
         (float, ChargeMoveObjectStopDistance))
};

// Equipment skill (ability), used as a main skill of an equipment row or as an equipment option.
struct EquipSkillMaster : MasterBase<int, EquipSkillMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, Name), (NullableString, NameKey),
         (NullableString, Icon), (NullableString, SkillType), (NullableString, SkillId),
         (NullableString, Desc), (NullableString, DescKey), (NullableString, DescPoint), (int, ApplyHero1),
         (int, ApplyHero2), (int, ApplyHero3), (NullableString, ReferenceBattlePowerType),
         (float, BattlePowerValue), (float, BattlePowerCalcuValue), (int, Grade))
};

// Cost item of one equipment level-up.
struct EquipLevelMaster : MasterBase<int, EquipLevelMaster> {
  // A level-up that costs two kinds of item takes two rows with the same GroupKey and Level, so
  // the cost is the whole set and not just the first match.
  FIELDS((int, id), (int, GroupKey), (int, Level), (NullableString, RewardType), (NullableString, Param1),
         (int, Param2))
};

// The price of resetting an equipment's level.
struct EquipLevelResetCostMaster : MasterBase<int, EquipLevelResetCostMaster> {
  FIELDS((int, Id), (int, Level), (NullableString, GoodsType), (int, Cost))
};

}  // namespace Korvane

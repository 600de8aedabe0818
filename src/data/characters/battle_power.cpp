/*
 * Values characters and equipment as a single number. One function looks up the row for a type,
 * rarity and grade and places the level between its two bounds, with 0 where there is no such row;
 * the other adds up stats, each times its weight from the global config.
 */
#include "data/characters/battle_power.h"

#include "master/config_masters.h"
#include "master/hero_masters.h"

namespace Korvane {

float GetBaseBattlePower(std::string_view type, std::string_view rarity, int grade, int level, int maxLevel) {
  auto row = BattlePowerMaster::First<&BattlePowerMaster::Type, &BattlePowerMaster::Rarity,
                                      &BattlePowerMaster::Grade>(type, rarity, grade);
  if (!row) return 0;
  return GetLevelDesignFloat(1, level, maxLevel, static_cast<float>(row->BattlePowerMin),
                             static_cast<float>(row->BattlePowerMax));
}

float GetStatBattlePower(const Stats& stats, bool isMissileEvasionFirst) {
  // The order of the additions is part of the result, because a float rounds after each one:
  // 16777216 + 1 + 1 stays 16777216, but 1 + 1 + 16777216 is 16777218.
  float sum = 0;
  auto add = [&](auto value, const char* key) {
    sum += static_cast<float>(value) * GlobalConfigMaster::GetFloat(key, 0);
  };
  add(stats.Hp, "HPBattlePowerCalcuValue");
  add(stats.Def, "DefBattlePowerCalcuValue");
  add(stats.Atk, "AttackBattlePowerCalcuValue");
  add(stats.Critical, "CriticalBattlePowerCalcuValue");
  add(stats.CriticalDamage, "CriticalDamageBattlePowerCalcuValue");
  // Just one of the two lines for this stat runs, so it counts once either way.
  if (isMissileEvasionFirst) add(stats.EvasionMissile, "EvasionMissileBattlePowerCalcuValue");
  add(stats.EvasionMelee, "EvasionMeleeBattlePowerCalcuValue");
  if (!isMissileEvasionFirst) add(stats.EvasionMissile, "EvasionMissileBattlePowerCalcuValue");
  add(stats.Hit, "HitBattlePowerCalcuValue");
  add(stats.BossDamageRate, "BossDamageBattlePowerCalcuValue");
  add(stats.ElementDamageRate, "ElementDamageBattlePowerCalcuValue");
  add(stats.ElementDamageReduce, "ElementDamageReduceBattlePowerCalcuValue");
  add(stats.CriticalDamageReduce, "CriticalDamageReduceBattlePowerCalcuValue");
  return sum;
}

}  // namespace Korvane

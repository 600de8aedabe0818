#pragma once

#include "data/characters/level_curve.h"
#include "data/characters/units.h"

namespace Korvane {

// The stats that heroes, enemies, pets and equipment have in common: type, name, and what their pair of
// columns in the tables is called before "Min" and "Max". Chances are per mille, speeds hundredths.
#define EACH_STAT(STAT)                               \
  STAT(int, Hp, Hp)                                   \
  STAT(int, Atk, Attack)                              \
  STAT(int, Def, Def)                                 \
  STAT(int, AtkSpeed, AttackSpeed)                    \
  STAT(int, ChargeAtkSpeed, ChargeSpeed)              \
  STAT(int, Critical, Critical)                       \
  STAT(int, CriticalDamage, CriticalDamage)           \
  STAT(int, MoveSpeed, MoveSpeed)                     \
  STAT(int, EvasionMissile, EvasionMissile)           \
  STAT(int, EvasionMelee, EvasionMelee)               \
  STAT(int, Hit, Hit)                                 \
  STAT(float, BossDamageRate, BossDamage)             \
  STAT(float, ElementDamageRate, ElementDamage)       \
  STAT(int, ElementDamageReduce, ElementDamageReduce) \
  STAT(int, CriticalDamageReduce, CriticalDamageReduce)

struct Stats {
#define STAT(type, name, column) type name = 0;
  EACH_STAT(STAT)
#undef STAT

  Stats& operator+=(const Stats& other) {
#define STAT(type, name, column) name += other.name;
    EACH_STAT(STAT)
#undef STAT
    return *this;
  }
  friend Stats operator+(Stats a, const Stats& b) { return a += b; }
  friend bool operator==(const Stats&, const Stats&) = default;
};

// A row's stats at a level; those it has no columns for are 0.
template <class T>
Stats StatsAtLevel(const T& row, int level, int maxLevel) {
  Stats stats;
  auto set = [&](auto& stat, int min, int max) {
    int value = GetLevelDesign(1, level, maxLevel, static_cast<float>(min), static_cast<float>(max));
    if constexpr (std::is_same_v<std::remove_reference_t<decltype(stat)>, float>)
      stat = ConvertIntToRate(value);
    else
      stat = value;
  };
#define STAT(type, name, column) \
  if constexpr (requires { row.column##Min; }) set(stats.name, row.column##Min, row.column##Max);
  EACH_STAT(STAT)
#undef STAT
  return stats;
}

}  // namespace Korvane

#pragma once

#include <map>
#include <optional>
#include <span>
#include <string>

#include "data/enums/game_enums.h"

namespace Korvane {

// Keeps a character from being hit too often by the same kind of damage or by the same missile.
class BattleDamageTimeChecker {
 public:
  // Damage of that type comes at most once in so many seconds.
  void AddCheck(E_DamageType damageType, float targetTime) {
    _byType[damageType] = {targetTime, -targetTime};
  }

  bool IsReady(std::span<const E_DamageType> types) const;
  bool IsReady(const std::string& key) const;
  // Notes a hit.
  void Stamp(std::span<const E_DamageType> types);
  void Stamp(const std::string& key);

  // Forgets the hits; Clear forgets the checks too.
  void Reset();
  void Clear();

 private:
  struct Entity {
    float Time;
    double Current;
  };
  std::map<E_DamageType, Entity> _byType;
  std::map<std::string, double> _byKey;
};

}  // namespace Korvane

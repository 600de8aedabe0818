#pragma once

#include "data/enums/game_enums.h"
#include "master/battle_masters.h"

namespace Korvane {

class DataCharacterEnemy;

// Less damage taken from some kinds of hits, or from some kinds of enemies.
class DataDamageReduce {
 public:
  explicit DataDamageReduce(const DamageReduceMaster& master);

  // For a hit of this type, or of any of these types, on a target that moves or stands.
  bool IsActive(E_DamageType damageType, bool isMove) const;
  bool IsActive(std::span<const E_DamageType> damageTypes, bool isMove) const;
  // For whatever comes from this enemy.
  bool IsActive(const DataCharacterEnemy& executor) const;

  static E_DamageReduceType ConvertType(E_DamageType type);

  E_DamageReduceType ReduceType{};
  float ReduceRate;
};

// All reductions of one key.
struct DataDamageReduceGroup {
  explicit DataDamageReduceGroup(std::string_view key);

  std::vector<DataDamageReduce> Datas;
};

}  // namespace Korvane

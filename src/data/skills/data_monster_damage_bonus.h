#pragma once

#include "data/enums/game_enums.h"
#include "master/battle_masters.h"

namespace Korvane {

// The types that some columns name. An empty one is skipped, and a wrong one is logged after `errorText`.
std::vector<E_MonsterType> ReadMonsterTypes(std::initializer_list<const NullableString*> texts,
                                            std::string_view errorText);

// More damage dealt to some types of monsters, by the rates in its row.
class DataMonsterDamageBonus {
 public:
  // A null row gives a bonus that matches nothing.
  explicit DataMonsterDamageBonus(Row<MonsterDamageBonusMaster> master);
  explicit DataMonsterDamageBonus(std::string_view id)
      : DataMonsterDamageBonus(MonsterDamageBonusMaster::Get(id)) {}

  bool IsMonsterType(E_MonsterType type) const;

  std::vector<E_MonsterType> MonsterTypes;
  Row<MonsterDamageBonusMaster> Master;
};

}  // namespace Korvane

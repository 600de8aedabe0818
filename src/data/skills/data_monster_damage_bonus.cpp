/*
 * Reads monster types from text columns and tells whether a damage bonus covers a type.
 */
#include "data/skills/data_monster_damage_bonus.h"

namespace Korvane {

std::vector<E_MonsterType> ReadMonsterTypes(std::initializer_list<const NullableString*> texts,
                                            std::string_view errorText) {
  std::vector<E_MonsterType> types;
  for (auto* text : texts) {
    if (text->empty()) continue;
    // A wrong name is left out and the rest still count, so the list may be shorter than `texts`.
    if (auto type = TryParseEnum<E_MonsterType>(*text))
      types.push_back(*type);
    else
      LogError("{} : {}", errorText, *text);
  }
  return types;
}

DataMonsterDamageBonus::DataMonsterDamageBonus(Row<MonsterDamageBonusMaster> master)
    : Master(std::move(master)) {
  if (Master)
    MonsterTypes = ReadMonsterTypes({&Master->MonsterType1, &Master->MonsterType2, &Master->MonsterType3,
                                     &Master->MonsterType4, &Master->MonsterType5},
                                    "Invalid Monster Type");
}

bool DataMonsterDamageBonus::IsMonsterType(E_MonsterType type) const {
  // Asking for All is true even with an empty list; any other type has to be listed.
  return type == E_MonsterType::All || std::ranges::find(MonsterTypes, type) != MonsterTypes.end();
}

}  // namespace Korvane

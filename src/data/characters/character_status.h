#pragma once

#include "data/enums/game_enums.h"

namespace Korvane {

class DataCharacterHero;
class DataEquip;

// One row of a list of stats. Rates are in per mille. Its icon is the entry of its type in the table of
// icons.
struct CharacterStatusEntity {
  E_CharacterStatus Type;
  int Value;

  // As the player reads it; attack speed with a word for it, where asked for.
  std::string GetString(bool isAddSpeedDesc) const { return ToString(Value, isAddSpeedDesc); }
  // Another value of the same stat, such as a difference.
  std::string ToString(int value, bool isAddSpeedDesc) const;
};

// What a piece of equipment has of its own, and its battle power.
std::vector<CharacterStatusEntity> GetStatusEntities(const DataEquip& equip);
// All that the player sees of a hero.
std::vector<CharacterStatusEntity> GetCharacterStatusEntities(const DataCharacterHero& hero);

std::string GetName(E_CharacterStatus status);

}  // namespace Korvane

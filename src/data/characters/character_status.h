#pragma once

#include "data/enums/game_enums.h"

namespace engine {
struct Sprite;
}

namespace Korvane {

class DataCharacterHero;
class DataEquip;

// One row of a list of stats. Rates are in per mille.
struct CharacterStatusEntity {
  E_CharacterStatus Type;
  int Value;

  // As the player reads it; attack speed with a word for it, where asked for.
  std::string GetString(bool isAddSpeedDesc) const { return ToString(Value, isAddSpeedDesc); }
  // Another value of the same stat, such as a difference.
  std::string ToString(int value, bool isAddSpeedDesc) const;
  // Null where the table of icons has none.
  Shared<Sprite> GetIcon() const;
};

// What a piece of equipment has of its own, and its battle power.
std::vector<CharacterStatusEntity> GetStatusEntities(const DataEquip& equip);
// All that the player sees of a hero.
std::vector<CharacterStatusEntity> GetCharacterStatusEntities(const DataCharacterHero& hero);
// The main stats that a hero has, and his battle power.
std::vector<CharacterStatusEntity> GetStatusEntities(const DataCharacterHero& hero);
// By how much the first is better. Null counts as nothing at all.
std::vector<CharacterStatusEntity> GetStatusEntities(const DataEquip& newEquip, const DataEquip* baseEquip);
std::vector<CharacterStatusEntity> GetStatusEntities(const DataCharacterHero& levelupData,
                                                     const DataCharacterHero* data);

std::string GetName(E_CharacterStatus status);

}  // namespace Korvane

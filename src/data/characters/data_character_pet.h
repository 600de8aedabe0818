#pragma once

#include "data/characters/data_character.h"
#include "data/skills/data_missile_script.h"
#include "master/hero_masters.h"

namespace Korvane {

// A small companion that follows a hero and attacks with a script of its own.
class DataCharacterPet final : public DataCharacter {
 public:
  DataCharacterPet(Row<PetMaster> master, int level);

  void ApplyLevel(int level);
  void SetAttack(int attack) { _stats.Atk = attack; }
  std::string GetPrefabPath() const override { return "SingleAssets/Pet/" + Prefab; }

  Row<PetMaster> Master;
  Shared<DataMissileScript> MissileScript;  // null for a pet that doesn't attack
  bool IsRelicPet = false;                  // summoned by a hero skill
};

}  // namespace Korvane

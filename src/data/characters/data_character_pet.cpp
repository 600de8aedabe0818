/*
 * Builds a pet from its row, with its attack script and the stats of its level.
 */
#include "data/characters/data_character_pet.h"

#include "data/enums/constants.h"

namespace Korvane {

DataCharacterPet::DataCharacterPet(Row<PetMaster> master, int level)
    : Master(std::move(master)), MissileScript(DataMissileScript::Create(Master->MissileScriptId)) {
  ApplyLevel(level);
  MoveType = TryParseEnum<E_MoveType>(Master->MoveType).value_or(E_MoveType::Walk);
  Prefab = Master->Prefab;
  Scale = Master->Scale;
  DefaultMoveSpeedForAnimation = GetMoveSpeedForInGame(Master->DefaultMoveSpeedForAnimation);
}

void DataCharacterPet::ApplyLevel(int level) {
  Level = level;
  _stats = StatsAtLevel(*Master, level, Const::MAX_LEVEL_MONSTER);
  // Set after the level's stats, which would otherwise overwrite it, so a pet has 100 at every
  // level.
  _stats.Hp = 100;
}

}  // namespace Korvane

#pragma once

#include "data/characters/stats.h"
#include "data/enums/game_enums.h"
#include "framework/upward.h"

namespace Korvane {

// What a hero, an enemy or a pet is made of before it stands in a battle.
class DataCharacter {
 public:
  virtual ~DataCharacter() = default;

  // Hp(), Atk(), AtkSpeed() and all the others.
#define STAT(type, name, column) \
  type name() const { return _stats.name; }
  EACH_STAT(STAT)
#undef STAT
  const Stats& AllStats() const { return _stats; }

  virtual std::string Name() const { return {}; }
  // Of its model, to be loaded by.
  virtual std::string GetPrefabPath() const = 0;

  int Level = 1;
  std::string Prefab;
  E_MoveType MoveType = E_MoveType::Walk;
  E_ElementType ElementType = E_ElementType::Neutral;
  bool IsVehicle = false;
  float Scale = 1;
  float DefaultMoveSpeedForAnimation = 3;

 protected:
  Stats _stats;
};

}  // namespace Korvane

#pragma once

#include <string>

#include "engine/reflect/enums.h"

namespace Korvane {

// What has happened in a run so far.
class BattleLogManager {
 public:
  NESTED_ENUM(BattleLogType, Damaged, RelicGet, Event, RoomEnter, GameOver, Die, GetSoul, UseSoul, RandomBox);

  void Log(BattleLogType type, const std::string& text, int targetId, int value);
};

}  // namespace Korvane

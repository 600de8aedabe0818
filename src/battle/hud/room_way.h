#pragma once

#include "data/enums/game_enums.h"
#include "framework/framework.h"

namespace Korvane {

class DataStageMap;
struct RoomLayoutPacket;

// The rooms of a map in the order in which the player goes through them.
struct RoomWay {
  std::vector<E_RoomType> Rooms;
  int Current = -1;  // where he is now; -1 where the doors don't lead there

  // By the doors. At a fork it follows the player, else the first door.
  explicit RoomWay(const DataStageMap& map);
  // As the server has laid it out.
  RoomWay(const DataStageMap& map, const std::vector<RoomLayoutPacket>& layouts);
  // By the layouts, where there are any.
  static RoomWay Of(const DataStageMap& map, const std::vector<RoomLayoutPacket>& layouts);
};

}  // namespace Korvane

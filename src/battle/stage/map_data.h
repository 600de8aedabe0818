#pragma once

#include "data/enums/common_enums.h"
#include "data/enums/game_enums.h"
#include "engine/reflect/type.h"

namespace Korvane {

// A room of a drawn map, on a grid whose rows count downwards.
struct RoomNode {
  FIELDS((int, RoomId), (std::string, Name), (E_RoomType, RoomType), (std::vector<int>, ConnectedRoomIds),
         (glm::ivec2, GridPosition, 0))

  // The same with rows that count upwards.
  glm::ivec2 GridPositionForInGame() const { return {GridPosition.x, -GridPosition.y}; }
  glm::ivec2 GetNeighborPosition(E_Direction8 direction) const;
  // The first one there, or null.
  const RoomNode* GetNeighborRoom(const std::vector<RoomNode>& nodes, E_Direction8 direction) const;
};

// A map as its author draws it.
struct MapData {
  FIELDS((std::vector<RoomNode>, RoomNodes), (int, StartNode), (int, EndNode), (glm::vec2, Offset, 0.0f),
         (int, SelectedWorldIndex), (int, SelectedStage))
};

}  // namespace Korvane

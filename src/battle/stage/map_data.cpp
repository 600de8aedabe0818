/*
 * Finds the neighbours of a room by stepping one cell on the map's grid and searching the nodes
 * for that position.
 */
#include "battle/stage/map_data.h"

#include <algorithm>

namespace Korvane {

glm::ivec2 RoomNode::GetNeighborPosition(E_Direction8 direction) const {
  switch (direction) {
    case E_Direction8::Up:
      return GridPosition + glm::ivec2(0, -1);
    case E_Direction8::Down:
      return GridPosition + glm::ivec2(0, 1);
    case E_Direction8::Left:
      return GridPosition + glm::ivec2(-1, 0);
    case E_Direction8::Right:
      return GridPosition + glm::ivec2(1, 0);
    case E_Direction8::LeftUp:
      return GridPosition + glm::ivec2(-1, -1);
    case E_Direction8::RightUp:
      return GridPosition + glm::ivec2(1, -1);
    case E_Direction8::LeftDown:
      return GridPosition + glm::ivec2(-1, 1);
    case E_Direction8::RightDown:
      return GridPosition + glm::ivec2(1, 1);
  }
  // A value outside the eight directions gives the room's own cell, so GetNeighborRoom may then
  // find this room itself.
  return GridPosition;
}

const RoomNode* RoomNode::GetNeighborRoom(const std::vector<RoomNode>& nodes, E_Direction8 direction) const {
  // The result points into `nodes` and ends with any change that moves its elements.
  auto found = std::ranges::find(nodes, GetNeighborPosition(direction), &RoomNode::GridPosition);
  return found == nodes.end() ? nullptr : &*found;
}

}  // namespace Korvane

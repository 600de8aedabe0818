/*
 * Brings a room's polygon into world space and marks the ground inside it on every active
 * navigation grid.
 */
#include "battle/stage/room_area.h"

#include "engine/navigation/navigation_grid.h"

namespace Korvane {

REGISTER_COMPONENT(RoomArea);

void RoomArea::Tag() const {
  std::vector<glm::vec3> corners;
  for (auto& point : points) corners.push_back(Host().ToWorld(point));
  for (auto* grid : NavigationGrid::Active()) grid->TagArea(corners, TagOfRoom);
}

}  // namespace Korvane

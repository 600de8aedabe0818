#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// The ground of a room, as a polygon around its object. It gives the room its size; nobody is put outside.
class RoomArea final : public Component {
  COMPONENT(RoomArea, Component)
  SETTINGS((std::vector<glm::vec3>, points))
 public:
  // For all graphs. A scan forgets it.
  void Tag() const;
  static constexpr int TagOfRoom = 1;
};

}  // namespace Korvane

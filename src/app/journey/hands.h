#pragma once

#include <glm/vec2.hpp>

#include "engine/core/task.h"
#include "engine/object/object.h"
#include "framework/framework.h"

// What a player's hands do. Places are pixels of the screen from its lower left; nothing here waits for the
// game to be ready.
namespace Korvane::Hands {

Task<> TapAsync(glm::vec2 place);
// False, and no tap, for an element that is missing, hidden or covered.
Task<bool> TryTapAsync(const Component* element);
// `pause` is the seconds between the two.
Task<> DoubleTapAsync(glm::vec2 place, double pause = 0);
Task<> HoldAsync(glm::vec2 place, double seconds);
Task<> DragAsync(glm::vec2 place, glm::vec2 way);
Task<> PressBackAsync();

// The thumb on the stick of a battle. It lets go when this ends.
class Stick {
 public:
  Stick() = default;
  Stick(const Stick&) = delete;
  ~Stick() { Release(); }
  // The way is in pixels, to the right and up.
  Task<> PushAsync(glm::vec2 way);
  void Release();

 private:
  std::optional<glm::vec2> _place;
};

Task<> SteerAsync(glm::vec2 way, double seconds);

}  // namespace Korvane::Hands

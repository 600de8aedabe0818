/*
 * Marks the second press of a double tap through the event's amount, which PostPointer leaves at
 * zero, and looks for that mark among the events of the current frame.
 */
#include "engine/input/double_tap.h"

#include <algorithm>

#include "engine/input/input.h"

namespace engine {
namespace {

constexpr glm::vec2 twoTaps{2, 0};  // as the amount of a press

}  // namespace

void DoubleTap::PostSecondPress(glm::vec2 position, int finger) {
  Input::Post(
      {.kind = InputEvent::Kind::PointerDown, .finger = finger, .position = position, .amount = twoTaps});
}

bool DoubleTap::IsSecondPress(int finger) {
  return std::ranges::any_of(Input::Events(), [finger](auto& event) {
    return event.kind == InputEvent::Kind::PointerDown && event.finger == finger && event.amount == twoTaps;
  });
}

}  // namespace engine

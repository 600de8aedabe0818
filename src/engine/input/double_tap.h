#pragma once

#include <glm/vec2.hpp>

// The first tap of a double tap may open a scene or a popup under the finger. The second was not aimed at
// that, so the event system has to know which presses are second ones.
namespace engine::DoubleTap {

// Posts a press that followed the one before it at once, and at the same place.
void PostSecondPress(glm::vec2 position, int finger = 0);
// Whether the finger's press of this frame was posted as such.
bool IsSecondPress(int finger);

}  // namespace engine::DoubleTap

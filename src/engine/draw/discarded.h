#pragma once

#include <memory>

namespace engine {

// For pictures that go while a frame is drawn: what was drawn with them may only be painted later, so they stay
// until the frame's end.
void Discard(std::shared_ptr<const void> picture);

}  // namespace engine

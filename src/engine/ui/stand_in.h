#pragma once

#include "engine/draw/painter.h"

namespace engine {

// A sprite whose art is missing: a coloured tile with the initials of its name, or with a sign where the name
// tells what it shows. The same name always looks the same.
void DrawStandIn(Painter& painter, const Sprite& sprite, Box box, Color color);

}  // namespace engine

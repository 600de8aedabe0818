#pragma once

#include "engine/draw/painter.h"

namespace engine {

// Draws a sprite whose art is missing. What it shows follows from its path: a character's face, a sign for
// what its name says, ground for tiles, a landscape for backgrounds, else a coloured tile with its initials.
// The same path always looks the same.
void DrawStandIn(Painter& painter, const Sprite& sprite, Box box, Color color);

}  // namespace engine

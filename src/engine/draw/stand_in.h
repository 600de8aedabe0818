#pragma once

#include "engine/draw/painter.h"

namespace engine {

// Draws a sprite whose art is missing, as the sheet of icons says (icon_sheet.h). Without a line there, what
// it shows follows from its path: a character's face, ground for tiles, a landscape for backgrounds, a
// number, else some sign. The same path always looks the same.
void DrawStandIn(Painter& painter, const Sprite& sprite, Box box, Color color);

// A sprite may be named by the emoji that it shows: "🎁".
inline bool IsEmojiName(std::string_view name) {
  return !name.empty() && static_cast<unsigned char>(name[0]) > 0x7F;
}

}  // namespace engine

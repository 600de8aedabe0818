#pragma once

#include "engine/draw/sprite.h"

namespace engine {

// The colour picture of an emoji, square and fit to be drawn `pixels` wide, with its colours turned by so
// many degrees round the colour wheel. Null where the font (on Debian the package fonts-noto-color-emoji) has
// none.
const Sprite* FindEmoji(char32_t letter, float pixels, int hue = 0);

}  // namespace engine

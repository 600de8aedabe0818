#pragma once

#include "engine/draw/sprite.h"

namespace engine {

ENUM(ImageTone, None, Grayscale, Sepia, Nega, Pixel);

Color Toned(Color color, ImageTone tone);

// Each effect is made once and kept with the sprite.

// As it looks in that colour and tone.
const Sprite& TonedSprite(const Sprite& sprite, ImageTone tone, Color color);
// Its shape in white, grown by so many of its pixels: with a hard edge or a soft one. It hangs over by as
// much.
const Sprite& ShapeOfSprite(const Sprite& sprite, float grown, bool soft);

}  // namespace engine

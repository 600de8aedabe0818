/*
 * Draws a sprite as a rectangle centred on the object, flipped by swapping corners of the part it
 * shows, and gives that rectangle, without depth, as bounds; without a sprite they shrink to a
 * point.
 */
#include "engine/draw/sprite_renderer.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(SpriteRenderer);

void SpriteRenderer::Draw(Painter& painter) {
  if (!sprite) return;
  auto half = sprite->Size / (2 * Sprite::pixelsPerUnit);
  Box part{{0, 0}, {1, 1}};
  if (flipX) std::swap(part.min.x, part.max.x);
  if (flipY) std::swap(part.min.y, part.max.y);
  painter.DrawPart(*sprite, part, {-half, half}, color * Tint());
}

Bounds SpriteRenderer::LocalBounds() const {
  auto half = sprite ? sprite->Size / (2 * Sprite::pixelsPerUnit) : glm::vec2(0);
  return {{-half, 0}, {half, 0}};
}

}  // namespace engine

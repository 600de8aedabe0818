/*
 * Layers two built-in sprites around the object's origin: the glow first, then a wide dark ring
 * and a slightly smaller bright one over it, so that the dark one shows as a rim.
 */
#include "common/models/hero_mark.h"

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"

namespace Korvane {

REGISTER_COMPONENT(HeroMark);

void HeroMark::Draw(engine::Painter& painter) {
  static auto& glow = *new auto(engine::FindBuiltinSprite("Glow"));
  static auto& ring = *new auto(engine::FindBuiltinSprite("Ring"));
  auto draw = [&](const engine::Sprite& sprite, float half, engine::Color color) {
    painter.Draw(sprite, {glm::vec2(-half), glm::vec2(half)}, color);
  };
  draw(*glow, 1.7f, {0.75f, 1, 1, 0.6f});
  draw(*ring, 1.02f, {0.05f, 0.45f, 0.6f, 0.9f});
  draw(*ring, 0.94f, {0.9f, 1, 1});
}

}  // namespace Korvane

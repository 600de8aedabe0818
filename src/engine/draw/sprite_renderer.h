#pragma once

#include "engine/assets/asset_link.h"
#include "engine/draw/sprite.h"
#include "engine/draw/visual.h"

namespace engine {

// Shows a sprite in the world, 100 of its pixels to a unit, its middle at the object.
class SpriteRenderer : public WorldVisual {
  COMPONENT(SpriteRenderer, WorldVisual)
  SETTINGS((AssetLink<Sprite>, sprite), (Color, color), (bool, flipX), (bool, flipY))
 public:
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override;
};

}  // namespace engine

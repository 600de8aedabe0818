#pragma once

#include "engine/draw/sprite.h"
#include "engine/ui/graphic.h"

namespace engine {

ENUM(ImageType,
     Simple,   // stretched
     Sliced,   // in nine parts, so that the sprite's borders keep their size
     Tiled,    // repeated
     Filled);  // only a part of it, by `fillAmount`

ENUM(FillMethod, Horizontal, Vertical, Radial360);

// Shows a sprite; without one, a plain rectangle.
class Image : public Graphic {
  COMPONENT(Image, Graphic)
  SETTINGS((AssetLink<engine::Sprite>, sprite),
           (ImageType, type, ImageType::Sliced),  // for a sprite without borders the same as Simple
           (bool, preserveAspect),                // as large as its place allows
           (bool, coversPlace),                   // a simple one: as large as its place needs, and cut there
           (float, fillAmount, 1.0f), (FillMethod, fillMethod, FillMethod::Horizontal),
           (bool, fillFromEnd),  // from the right, the top, or counterclockwise
           (float, borderScale, 1.0f))
 public:
  // As large as the sprite itself.
  void SetNativeSize();
  glm::vec2 PreferredSize() const override;
  void Draw(Painter& painter) override;

 private:
  void DrawTiled(Painter& painter, Box box) const;
  void DrawFilled(Painter& painter, Box box) const;
  void DrawPie(Painter& painter, const engine::Sprite& shape, Box box, float amount) const;
};

}  // namespace engine

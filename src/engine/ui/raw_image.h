#pragma once

#include "engine/ui/graphic.h"

namespace engine {

// Shows a texture, such as the picture of a camera.
class RawImage : public Graphic {
  COMPONENT(RawImage, Graphic)
  SETTINGS((AssetLink<Texture>, texture),
           (glm::vec2, partCorner, 0.0f, 0.0f),  // the part shown, as fractions from the lower left
           (glm::vec2, partSize, 1.0f, 1.0f), (bool, preserveAspect))
 public:
  glm::vec2 PreferredSize() const override;
  void Draw(Painter& painter) override;
};

}  // namespace engine

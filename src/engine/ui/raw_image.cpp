/*
 * Draws the chosen part of a texture into its rectangle, or a plain box while there is none.
 */
#include "engine/ui/raw_image.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(RawImage);

glm::vec2 RawImage::PreferredSize() const {
  // A texture of 200 by 100 with partSize (0.5, 1) wants 100 by 100.
  return texture ? glm::vec2(texture->Width(), texture->Height()) * partSize : glm::vec2(0);
}

void RawImage::Draw(Painter& painter) {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle) return;
  auto box = rectangle->LocalBox();
  if (!texture) return painter.Fill(box, color);
  painter.DrawTexture(*texture, {partCorner, partCorner + partSize},
                      preserveAspect ? box.Fit(PreferredSize()) : box, color);
}

}  // namespace engine

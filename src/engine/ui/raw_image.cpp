#include "engine/ui/raw_image.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(RawImage);

glm::vec2 RawImage::PreferredSize() const {
  return texture ? glm::vec2(texture->Width(), texture->Height()) * partSize : glm::vec2(0);
}

void RawImage::SetNativeSize() {
  auto* rectangle = Host().Rectangle().Get();
  if (!texture || !rectangle) return;
  rectangle->anchorMax = rectangle->anchorMin;
  rectangle->SetSize(PreferredSize());
}

void RawImage::Draw(Painter& painter) {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle) return;
  if (texture)
    painter.DrawTexture(*texture, {partCorner, partCorner + partSize}, rectangle->LocalBox(), color);
  else
    painter.Fill(rectangle->LocalBox(), color);
}

}  // namespace engine

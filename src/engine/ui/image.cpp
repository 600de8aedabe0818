#include "engine/ui/image.h"

namespace engine {

REGISTER_COMPONENT(Image);

glm::vec2 Image::PreferredSize() const { return sprite ? sprite->Size : glm::vec2(0); }

void Image::SetNativeSize() {
  auto* rectangle = Host().Rectangle().Get();
  if (!sprite || !rectangle) return;
  rectangle->anchorMax = rectangle->anchorMin;
  rectangle->SetSize(sprite->Size);
}

void Image::Draw(Painter& painter) {}

}  // namespace engine

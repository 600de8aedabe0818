/*
 * Draws what the camera on its object sees into a texture of its own, tints the pixels and enters
 * the texture under a name. The table holds weak references, so an entry does not keep a texture
 * alive.
 */
#include "battle/room/blit_to_global_texture.h"

#include "engine/draw/frame.h"

namespace Korvane {

REGISTER_COMPONENT(BlitToGlobalTexture);

namespace {

std::map<std::string, std::weak_ptr<Texture>>& GlobalTextures() {
  static std::map<std::string, std::weak_ptr<Texture>> textures;
  return textures;
}

void TintPixels(Texture& picture, Color tint) {
  // Colours are multiplied by the tint's alpha as well: a red of 0.5 with an alpha of 0.5 gives a
  // share of 0.25, which turns 200 into 50. Shares above 1 stop at 255.
  const float shares[] = {tint.r * tint.a, tint.g * tint.a, tint.b * tint.a, tint.a};
  for (int y = 0; y < picture.Height(); ++y)
    for (auto& pixel : std::span(picture.Row(y), static_cast<size_t>(picture.Width())))
      for (size_t i = 0; i < pixel.size(); ++i)
        pixel[i] = static_cast<uint8_t>(std::min(255.0f, static_cast<float>(pixel[i]) * shares[i]));
  picture.MarkChanged(picture.Bounds());
}

}  // namespace

std::shared_ptr<Texture> BlitToGlobalTexture::Find(const std::string& name) {
  auto found = GlobalTextures().find(name);
  return found == GlobalTextures().end() ? nullptr : found->second.lock();
}

void BlitToGlobalTexture::OnLateFrame() {
  auto* camera = Get<Camera>();
  if (!camera || !material) return;
  // 1920 by 1080 with a downsample of 4 gives 480 by 270. A downsample below 1 counts as 1, and no
  // side falls below one pixel.
  auto size = glm::max(glm::ivec2(camera->TargetSize()) / std::max(1, downsample), 1);
  if (!_copy || _copy->Width() != size.x || _copy->Height() != size.y)
    _copy = std::make_shared<Texture>(size.x, size.y);
  DrawCameras({camera}, *_copy);
  if (material->Has("_BaseColor")) TintPixels(*_copy, material->Get<Color>("_BaseColor"));
  GlobalTextures()[targetName] = _copy;
}

}  // namespace Korvane

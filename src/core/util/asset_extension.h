#pragma once

#include "engine/draw/material.h"
#include "engine/draw/sprite.h"
#include "framework/framework.h"

namespace Korvane {

// Both ignore null.
struct MaterialExtension {
  // Sends the textures to the graphics chip anew.
  static void ReloadTextures(Material* material);
  // Releases the material's textures and their copies on the graphics chip.
  static void UnloadTextures(Material* material);
};

struct TextAssetExtension {
  // Writes its bytes as a file beside the bundles, for what can only read files, and returns the path. Throws
  // FileError.
  static std::string ConvertExtension(const TextAsset& textAsset, const std::string& fileNameWithExtension);
};

struct Texture2DExtension {
  // `rect` is x, y, width and height in pixels from the lower left. Without one, or with one that reaches
  // beyond the texture, it is all of it.
  static Shared<Sprite> ToSprite(std::shared_ptr<Texture> self, std::optional<glm::vec4> rect = {},
                                 glm::vec4 border = glm::vec4(0));
  // A copy of `rate` times its size, blended from the four nearest pixels.
  [[nodiscard]] static std::shared_ptr<Texture> Resize(const Texture& tex, float rate);
};

}  // namespace Korvane

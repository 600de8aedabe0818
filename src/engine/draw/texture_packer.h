#pragma once

#include "engine/draw/texture.h"

namespace engine {

// Letters and the engine's own shapes share a few large textures, so that most of a screen is drawn at once.
class TexturePacker {
 public:
  struct Place {
    std::shared_ptr<Texture> texture;
    PixelBox box;
  };
  // Room of this size with a clear edge around it, for the caller to fill.
  static Place Add(int width, int height);
};

}  // namespace engine

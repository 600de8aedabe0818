#pragma once

#include <span>

#include <glm/vec2.hpp>

#include "engine/draw/texture.h"

namespace engine {

struct Vertex {
  glm::vec2 position;    // in pixels, from the top left of what is drawn to
  Texture::Pixel color;  // multiplied by its alpha; without alpha it only adds light
  glm::vec2 place;       // in the texture, from 0 to 1, from its top left
};

enum class Blend {
  Over,
  Mask,  // lowers what is there to the alpha of what is drawn
};

// Fills triangles, on the graphics chip or in memory.
class Renderer {
 public:
  virtual ~Renderer() = default;

  // Draws in memory until a window brings one of its own.
  static Renderer& Current();
  static void Use(std::unique_ptr<Renderer> renderer);

  // Null for the window. A texture keeps what was in it.
  virtual void SetTarget(Texture* target) = 0;
  virtual void Clear(Color color, PixelBox part) = 0;
  virtual void Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
                    PixelBox clip, Blend blend) = 0;
  // Brings what was drawn into a texture to its pixels in memory.
  virtual void ReadBack(Texture& texture) = 0;
};

}  // namespace engine

#pragma once

#include "engine/draw/renderer.h"

namespace engine {

// Draws in memory, with the same result everywhere.
class SoftRenderer : public Renderer {
 public:
  void SetTarget(Texture* target) override { _target = target; }
  void Clear(Color color, PixelBox part) override;
  void Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
            PixelBox clip, Blend blend) override;
  void ReadBack(Texture&) override {}

 private:
  Texture* _target = nullptr;
};

}  // namespace engine

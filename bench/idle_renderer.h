#pragma once

#include <benchmark/benchmark.h>

#include "engine/draw/renderer.h"

namespace engine {

// Takes triangles and does nothing: what remains is the game's work when a graphics chip fills them.
class IdleRenderer : public Renderer {
 public:
  void SetTarget(Texture*) override {}
  void Clear(Color, PixelBox) override {}
  void Draw(const Texture&, std::span<const Vertex> vertices, std::span<const int>, PixelBox,
            Blend) override {
    benchmark::DoNotOptimize(vertices.data());
  }
  void ReadBack(Texture&) override {}
};

}  // namespace engine

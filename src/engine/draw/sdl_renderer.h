#pragma once

#include "engine/draw/renderer.h"

struct SDL_Renderer;
struct SDL_Window;

namespace engine {

// Draws on the graphics chip, into a window.
class SdlRenderer : public Renderer {
 public:
  // Null where there is no such chip.
  static std::unique_ptr<SdlRenderer> For(SDL_Window* window);
  ~SdlRenderer() override;

  void SetTarget(Texture* target) override;
  void Clear(Color color, PixelBox part) override;
  void Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
            PixelBox clip, Blend blend) override;
  void ReadBack(Texture& texture) override;

  // Of the window, which may have more of them than its size says.
  glm::ivec2 PixelSize() const;
  void Present();

 private:
  struct ChipTexture;
  explicit SdlRenderer(SDL_Renderer* renderer);
  ChipTexture& CopyOf(const Texture& texture, bool asTarget = false);

  std::shared_ptr<SDL_Renderer> _renderer;
  int _blends[2];
};

}  // namespace engine

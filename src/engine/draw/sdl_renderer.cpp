/*
 * Draws through SDL on the graphics chip, which works on its own copies of the textures. SetTarget
 * and Draw get these from CopyOf, which makes one where it is missing and uploads the pixels
 * changed in memory since. What is drawn goes only into the copy, until ReadBack fetches it. Each
 * copy hangs on its texture and knows its renderer weakly, so either may go first. For gives null
 * where it finds no real chip, and the caller then has to draw in memory.
 */
#include "engine/draw/sdl_renderer.h"

#include <SDL.h>
#include <SDL_opengl.h>

#include "engine/core/log.h"

namespace engine {

// Draw hands its vertices to SDL as they are, so both types must have the same layout.
static_assert(sizeof(Vertex) == sizeof(SDL_Vertex) &&
              offsetof(Vertex, color) == offsetof(SDL_Vertex, color) &&
              offsetof(Vertex, place) == offsetof(SDL_Vertex, tex_coord));

namespace {

// Without a graphics chip the system may imitate one, at four times the cost of drawing in memory ourselves.
bool IsImitatedChip() {
  // Only OpenGL is asked for its name; with another driver there is no such context and the chip
  // counts as real.
  if (!SDL_GL_GetCurrentContext()) return false;
  auto* getString = reinterpret_cast<decltype(&glGetString)>(SDL_GL_GetProcAddress("glGetString"));
  auto* name = getString ? reinterpret_cast<const char*>(getString(GL_RENDERER)) : nullptr;
  return name && std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer"},
                                     [&](const char* imitation) { return std::strstr(name, imitation); });
}

}  // namespace

struct SdlRenderer::ChipTexture : Texture::Copy {
  ~ChipTexture() override {
    // A renderer takes its textures with it.
    if (texture && !renderer.expired()) SDL_DestroyTexture(texture);
  }
  std::weak_ptr<SDL_Renderer> renderer;
  SDL_Texture* texture = nullptr;
  // Fixed when the texture is created, so a copy that becomes a target has to be made anew.
  bool isTarget = false;
};

std::unique_ptr<SdlRenderer> SdlRenderer::For(SDL_Window* window) {
  SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
  auto* renderer = SDL_CreateRenderer(
      window, -1, SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC | SDL_RENDERER_TARGETTEXTURE);
  if (!renderer) return nullptr;
  if (IsImitatedChip()) {
    SDL_DestroyRenderer(renderer);
    // The window's surface would use it again. Wayland shows none without it.
    if (std::string_view(SDL_GetCurrentVideoDriver()) != "wayland")
      SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    return nullptr;
  }
  return std::unique_ptr<SdlRenderer>(new SdlRenderer(renderer));
}

// The blends stand in the order of Blend. Over adds the colour, already multiplied by its alpha,
// to what that alpha leaves of the one below; Mask multiplies what is there by the new alpha, so
// 200 under an alpha of one half becomes 100.
SdlRenderer::SdlRenderer(SDL_Renderer* renderer)
    : _renderer(renderer, &SDL_DestroyRenderer),
      _blends{static_cast<int>(SDL_ComposeCustomBlendMode(
                  SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                  SDL_BLENDFACTOR_ONE, SDL_BLENDFACTOR_ONE_MINUS_SRC_ALPHA, SDL_BLENDOPERATION_ADD)),
              static_cast<int>(SDL_ComposeCustomBlendMode(
                  SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD,
                  SDL_BLENDFACTOR_ZERO, SDL_BLENDFACTOR_SRC_ALPHA, SDL_BLENDOPERATION_ADD))} {}
SdlRenderer::~SdlRenderer() = default;

SdlRenderer::ChipTexture& SdlRenderer::CopyOf(const Texture& texture, bool asTarget) {
  auto* copy = dynamic_cast<ChipTexture*>(texture.ChipCopy.get());
  if (!copy || copy->renderer.lock() != _renderer || (asTarget && !copy->isTarget)) {
    auto made = std::make_unique<ChipTexture>();
    copy = made.get();
    copy->renderer = _renderer;
    copy->isTarget = asTarget;
    copy->texture = SDL_CreateTexture(_renderer.get(), SDL_PIXELFORMAT_RGBA32,
                                      asTarget ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC,
                                      texture.Width(), texture.Height());
    if (!copy->texture)
      LogError("no texture of {} × {}: {}", texture.Width(), texture.Height(), SDL_GetError());
    SDL_SetTextureScaleMode(copy->texture, SDL_ScaleModeLinear);
    texture.ChipCopy = std::move(made);
    // A new copy has none of the pixels yet, so all must follow in the upload below.
    texture.MarkChanged(texture.Bounds());
  }
  if (auto part = texture.TakeChanged(); !part.Empty()) {
    SDL_Rect area{part.left, part.top, part.Width(), part.Height()};
    // The step from row to row is that of the whole texture, though only a part is sent.
    SDL_UpdateTexture(copy->texture, &area, texture.Row(part.top) + part.left,
                      texture.Width() * static_cast<int>(sizeof(Texture::Pixel)));
  }
  return *copy;
}

void SdlRenderer::SetTarget(Texture* target) {
  SDL_SetRenderTarget(_renderer.get(), target ? CopyOf(*target, true).texture : nullptr);
}

void SdlRenderer::Clear(Color color, PixelBox part) {
  auto byte = [](float value) {
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
  };
  SDL_SetRenderDrawBlendMode(_renderer.get(), SDL_BLENDMODE_NONE);
  // Multiplied by alpha like the colours of vertices: (1, 0.5, 0) at alpha 0.5 gives the bytes
  // 128, 64, 0 and 128.
  SDL_SetRenderDrawColor(_renderer.get(), byte(color.r * color.a), byte(color.g * color.a),
                         byte(color.b * color.a), byte(color.a));
  // The clip of the last Draw would cut the area.
  SDL_RenderSetClipRect(_renderer.get(), nullptr);
  SDL_Rect area{part.left, part.top, part.Width(), part.Height()};
  SDL_RenderFillRect(_renderer.get(), &area);
}

void SdlRenderer::Draw(const Texture& texture, std::span<const Vertex> vertices, std::span<const int> indices,
                       PixelBox clip, Blend blend) {
  if (clip.Empty() || !texture.IsThere()) return;
  auto* copy = CopyOf(texture).texture;
  SDL_SetTextureBlendMode(copy, static_cast<SDL_BlendMode>(_blends[static_cast<size_t>(blend)]));
  SDL_Rect area{clip.left, clip.top, clip.Width(), clip.Height()};
  SDL_RenderSetClipRect(_renderer.get(), &area);
  SDL_RenderGeometry(_renderer.get(), copy, reinterpret_cast<const SDL_Vertex*>(vertices.data()),
                     static_cast<int>(vertices.size()), indices.data(), static_cast<int>(indices.size()));
}

void SdlRenderer::ReadBack(Texture& texture) {
  // SDL reads from the current target, and the texture stays the target afterwards.
  SetTarget(&texture);
  SDL_RenderReadPixels(_renderer.get(), nullptr, SDL_PIXELFORMAT_RGBA32, texture.Row(0),
                       texture.Width() * static_cast<int>(sizeof(Texture::Pixel)));
}

// Can be more than the window's size on a dense display, and stays 0 if SDL can't tell.
glm::ivec2 SdlRenderer::PixelSize() const {
  glm::ivec2 size{0};
  SDL_GetRendererOutputSize(_renderer.get(), &size.x, &size.y);
  return size;
}

void SdlRenderer::Present() { SDL_RenderPresent(_renderer.get()); }

}  // namespace engine

#include "engine/draw/texture.h"

#include <SDL_image.h>

#include <atomic>

#include "engine/draw/picture_size.h"
#include "engine/draw/texture_memory.h"

namespace engine {
namespace {

struct FreeSurface {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, FreeSurface>;

// A file of a few kilobytes can unpack to gigabytes.
void CheckPictureSize(std::string_view bytes) {
  constexpr int64_t longestSide = 4096;  // pixels; every phone's graphics chip takes that
  auto size = PictureSize::Of(bytes);
  if (!size) throw std::runtime_error("not a PNG, JPEG or WebP picture");
  if (std::max(size->width, size->height) > longestSide)
    throw std::runtime_error(
        fmt::format("a picture of {} by {} pixels is too large", size->width, size->height));
}

[[maybe_unused]] const bool textureRegistered = [] {
  for (auto* extension : {".png", ".jpg", ".webp"})
    RegisterAssetDecoder(AssetKind::Texture, extension,
                         [](std::string_view bytes, const std::string&) { return Texture::Decode(bytes); });
  return true;
}();

std::atomic<int64_t> textureBytes = 0;
int64_t BytesOf(const Texture& texture) {
  return static_cast<int64_t>(texture.Pixels().size() * sizeof(Texture::Pixel));
}

}  // namespace

int64_t TextureBytesInUse() { return textureBytes; }

PixelBox PixelBox::Within(const PixelBox& other) const {
  return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
          std::min(bottom, other.bottom)};
}

PixelBox PixelBox::Around(const PixelBox& other) const {
  if (Empty()) return other;
  if (other.Empty()) return *this;
  return {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
          std::max(bottom, other.bottom)};
}

Texture::Texture(int width, int height, std::vector<Pixel> pixels)
    : _width(std::max(1, width)), _height(std::max(1, height)), _pixels(std::move(pixels)) {
  _pixels.resize(static_cast<size_t>(_width) * static_cast<size_t>(_height), Pixel{});
  _changed = Bounds();
  textureBytes += BytesOf(*this);
}
Texture::~Texture() { textureBytes -= BytesOf(*this); }

Color Texture::At(int x, int y) const {
  auto pixel = Row(y)[x];
  if (pixel[3] == 0) return Color::clear;
  auto alpha = static_cast<float>(pixel[3]);
  return {pixel[0] / alpha, pixel[1] / alpha, pixel[2] / alpha, alpha / 255};
}

std::shared_ptr<Texture> Texture::Decode(std::string_view bytes) {
  CheckPictureSize(bytes);
  auto* source = SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size()));
  Surface file(source ? IMG_Load_RW(source, 1) : nullptr);
  Surface surface(file ? SDL_ConvertSurfaceFormat(file.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr);
  if (!surface) throw std::runtime_error(SDL_GetError());
  auto texture = std::make_shared<Texture>(surface->w, surface->h);
  for (int y = 0; y < surface->h; ++y) {
    auto* row = texture->Row(y);
    std::memcpy(row, static_cast<uint8_t*>(surface->pixels) + y * surface->pitch,
                static_cast<size_t>(surface->w) * sizeof(Pixel));
    for (int x = 0; x < surface->w; ++x)
      for (int part = 0; part < 3; ++part) row[x][part] = TimesByte(row[x][part], row[x][3]);
  }
  return texture;
}

std::string Texture::EncodePng() const {
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, _width, _height, 32, SDL_PIXELFORMAT_RGBA32));
  if (!surface) throw std::runtime_error(SDL_GetError());
  for (int y = 0; y < _height; ++y) {
    auto* to = static_cast<uint8_t*>(surface->pixels) + y * surface->pitch;
    for (int x = 0; x < _width; ++x, to += 4) {
      auto pixel = Row(y)[x];
      int alpha = pixel[3];
      for (int part = 0; part < 3; ++part)
        to[part] = static_cast<uint8_t>(alpha ? std::min(255, (pixel[part] * 255 + alpha / 2) / alpha) : 0);
      to[3] = pixel[3];
    }
  }
  std::string bytes;
  SDL_RWops target{};
  target.hidden.unknown.data1 = &bytes;
  target.size = [](SDL_RWops*) -> Sint64 { return -1; };
  target.seek = [](SDL_RWops*, Sint64, int) -> Sint64 { return -1; };
  target.read = [](SDL_RWops*, void*, size_t, size_t) -> size_t { return 0; };
  target.write = [](SDL_RWops* self, const void* data, size_t size, size_t count) -> size_t {
    static_cast<std::string*>(self->hidden.unknown.data1)
        ->append(static_cast<const char*>(data), size * count);
    return count;
  };
  target.close = [](SDL_RWops*) { return 0; };
  if (IMG_SavePNG_RW(surface.get(), &target, 0) != 0) throw std::runtime_error(SDL_GetError());
  return bytes;
}

}  // namespace engine

#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/core/color.h"

namespace engine {

// A box of pixels, counted from the top left; right and bottom lie outside it.
struct PixelBox {
  int left = 0, top = 0, right = 0, bottom = 0;

  int Width() const { return right - left; }
  int Height() const { return bottom - top; }
  bool Empty() const { return right <= left || bottom <= top; }
  PixelBox Within(const PixelBox& other) const;
  PixelBox Around(const PixelBox& other) const;  // of both
  friend bool operator==(const PixelBox&, const PixelBox&) = default;
};

// A picture in memory, or one that a camera draws into. Its colours are stored multiplied by their alpha.
struct Texture : Asset {
  static constexpr AssetKind Kind = AssetKind::Texture;
  using Pixel = std::array<uint8_t, 4>;  // red, green, blue, alpha

  // Clear, or with rows of pixels from the top.
  Texture(int width, int height, std::vector<Pixel> pixels = {});
  ~Texture() override;

  // Of a PNG, JPEG or WebP file's content; throws std::runtime_error where it is none.
  static std::shared_ptr<Texture> Decode(std::string_view bytes);
  std::string EncodePng() const;

  int Width() const { return _width; }
  int Height() const { return _height; }
  PixelBox Bounds() const { return {0, 0, _width, _height}; }
  // From the top left; its colour as it would be seen on its own.
  Color At(int x, int y) const;

  const std::vector<Pixel>& Pixels() const { return _pixels; }
  Pixel* Row(int y) { return _pixels.data() + static_cast<size_t>(y) * static_cast<size_t>(_width); }
  const Pixel* Row(int y) const { return const_cast<Texture*>(this)->Row(y); }
  // Call after writing into it.
  void MarkChanged(PixelBox part) const { _changed = _changed.Around(part); }

  // Its copy on the graphics chip, for the renderer that made it.
  struct Copy {
    virtual ~Copy() = default;
  };
  mutable std::unique_ptr<Copy> ChipCopy;
  // What that copy lacks.
  PixelBox TakeChanged() const { return std::exchange(_changed, {}); }

 private:
  int _width, _height;
  std::vector<Pixel> _pixels;
  mutable PixelBox _changed;
};

// Product of two fractions of 255.
inline uint8_t TimesByte(int a, int b) {
  int product = a * b + 128;
  return static_cast<uint8_t>((product + (product >> 8)) >> 8);
}

}  // namespace engine

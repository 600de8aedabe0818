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

class RecentlyUsed;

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
struct Texture : Asset, std::enable_shared_from_this<Texture> {
  static constexpr AssetKind Kind = AssetKind::Texture;
  using Pixel = std::array<uint8_t, 4>;  // red, green, blue, alpha

  // Clear, or with rows of pixels from the top.
  Texture(int width, int height, std::vector<Pixel> pixels = {});
  ~Texture() override;

  // Of a PNG, JPEG or WebP file's content; throws std::runtime_error where it is none.
  static std::shared_ptr<Texture> Decode(std::string_view bytes);
  // The same, but at once only its size is known. What turns out to be damaged is logged, and stays clear.
  static std::shared_ptr<Texture> DecodeLater(std::string bytes);
  std::string EncodePng() const;

  // While it is set, other threads decode pictures beside the frames, and each is drawn once it is there. Else
  // whoever first looks at one decodes it.
  static inline bool comeBesideFrames = false;
  // Whether it can be drawn now; else it will come. Its pixels can always be read, which waits for them.
  bool IsThere() const { return !_whole || _whole->IsDecoded(); }
  // Somebody is going to draw it: it comes already.
  void Expect() const {
    if (_whole && comeBesideFrames) _whole->BeginDecoding();
  }
  // All have come that were expected.
  static bool AreAllThere();
  // Of decoded pictures those drawn last stay in memory, so that they needn't be decoded again.
  static RecentlyUsed& Kept();

  // The same in half the size, for where it is drawn small. Null where there is none.
  const Texture* Half() const { return _half.get(); }

  int Width() const { return _width; }
  int Height() const { return _height; }
  PixelBox Bounds() const { return {0, 0, _width, _height}; }
  // From the top left; its colour as it would be seen on its own.
  Color At(int x, int y) const;

  const std::vector<Pixel>& Pixels() const {
    if (_whole) _whole->AwaitPixels();
    return _pixels;
  }
  Pixel* Row(int y) {
    if (_whole) _whole->AwaitPixels();
    return _pixels.data() + static_cast<size_t>(y) * static_cast<size_t>(_width);
  }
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
  struct Decoding;
  // One that was a file, still without pixels, with its smaller copies.
  Texture(int width, int height, const Texture* whole);
  void BeginDecoding() const;
  bool IsDecoded() const;
  void AwaitPixels() const;

  int _width, _height;
  mutable std::vector<Pixel> _pixels;
  mutable PixelBox _changed;
  const Texture* _whole = nullptr;  // of one that was a file: itself, or that whose smaller copy it is
  std::unique_ptr<Decoding> _decoding;
  std::unique_ptr<Texture> _half;
};

// Product of two fractions of 255.
inline uint8_t TimesByte(int a, int b) {
  int product = a * b + 128;
  return static_cast<uint8_t>((product + (product >> 8)) >> 8);
}

}  // namespace engine

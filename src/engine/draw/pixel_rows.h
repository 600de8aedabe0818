#pragma once

#include <cstring>

#include "engine/draw/texture.h"

namespace engine {

// Rows of pixels, two at a time. Their colours are multiplied by their alpha.
class PixelRows {
 public:
  using Pixel = Texture::Pixel;

  // The product of both, part by part.
  static void Tint(Pixel* to, const Pixel* from, int count, Pixel color) {
    if (color == Pixel{255, 255, 255, 255}) {
      std::memcpy(to, from, static_cast<size_t>(count) * sizeof(Pixel));
      return;
    }
    const Pixel two[2]{color, color};
    auto factor = Widen(Load(two));
    ForPairs(count, [&](int at, auto size) {
      Store(to + at, Narrow(Times(Widen(Load(from + at, size)), factor)), size);
    });
  }

  // `part` of 256 of b, the rest of a.
  static void Mix(Pixel* to, const Pixel* a, const Pixel* b, int part, int count) {
    ForPairs(count, [&](int at, auto size) {
      Store(to + at, Narrow(Mixed(Widen(Load(a + at, size)), Widen(Load(b + at, size)), part)), size);
    });
  }

  // The colour between two pixels and the two below them; the parts are 256ths towards the right and below.
  static void Between(Pixel* to, const Pixel* upper, const Pixel* lower, int partX, int partY) {
    auto above = Widen(Load(upper)), below = Widen(Load(lower));
    auto rows = Mixed(__builtin_shufflevector(above, below, 0, 1, 2, 3, 8, 9, 10, 11),
                      __builtin_shufflevector(above, below, 4, 5, 6, 7, 12, 13, 14, 15), partX);
    auto turned = __builtin_shufflevector(rows, rows, 4, 5, 6, 7, 0, 1, 2, 3);
    Store(to, Narrow(Mixed(rows, turned, partY)), sizeof(Pixel));
  }

  static void LayOver(Pixel* to, const Pixel* from, int count) {
    ForPairs(count, [&](int at, auto size) {
      auto above = Widen(Load(from + at, size));
      auto sum = above + Times(Widen(Load(to + at, size)), 255 - AlphaOf(above));
      // Light that is only added may pass the brightest white.
      Store(to + at, Narrow(sum > 255 ? Words{} + 255 : sum), size);
    });
  }

  // Lowers what is there to the alpha of what is laid over it.
  static void Mask(Pixel* to, const Pixel* from, int count) {
    ForPairs(count, [&](int at, auto size) {
      auto alpha = AlphaOf(Widen(Load(from + at, size)));
      Store(to + at, Narrow(Times(Widen(Load(to + at, size)), alpha)), size);
    });
  }

 private:
  using Bytes = uint8_t __attribute__((vector_size(8)));
  using Words = uint16_t __attribute__((vector_size(16)));

  template <class Step>
  static void ForPairs(int count, Step step) {
    int at = 0;
    for (; at + 2 <= count; at += 2) step(at, std::integral_constant<size_t, 2 * sizeof(Pixel)>());
    if (at < count) step(at, std::integral_constant<size_t, sizeof(Pixel)>());
  }
  static Bytes Load(const Pixel* from, size_t size = 2 * sizeof(Pixel)) {
    Bytes bytes{};
    std::memcpy(&bytes, from, size);
    return bytes;
  }
  static void Store(Pixel* to, Bytes bytes, size_t size) { std::memcpy(to, &bytes, size); }
  static Words Widen(Bytes bytes) { return __builtin_convertvector(bytes, Words); }
  static Bytes Narrow(Words words) { return __builtin_convertvector(words, Bytes); }
  static Words Mixed(Words a, Words b, int part) {
    return ((a << 8) + (b - a) * static_cast<uint16_t>(part)) >> 8;
  }
  // Product of fractions of 255, rounded.
  static Words Times(Words a, Words b) {
    auto product = a * b + 128;
    return (product + (product >> 8)) >> 8;
  }
  static Words AlphaOf(Words w) { return __builtin_shufflevector(w, w, 3, 3, 3, 3, 7, 7, 7, 7); }
};

}  // namespace engine

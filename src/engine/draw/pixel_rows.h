#pragma once

#include <bit>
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

  // A place between a pixel of a row and the next one on its right.
  struct Column {
    Column(int left, int part) : left(left), parts(static_cast<uint32_t>(part) * 0x10001) {}
    int left;
    uint32_t parts;  // 256ths of the right one, twice
  };
  static void Bring(Pixel* to, const Pixel* from, const Column* columns, int count) {
    ForPairs(count, [&](int at, auto size) {
      auto &a = columns[at], &b = columns[at + (size > sizeof(Pixel))];
      Store(to + at, Narrow(Across(Widen(Load(from + a.left)), Widen(Load(from + b.left)), a, b)), size);
    });
  }

  // Tints what lies between two rows, `part` of 256 of the lower one, and lays it over others.
  static void LayBetween(Pixel* to, const Pixel* upper, const Pixel* lower, int part, const Column* columns,
                         int count, Pixel color) {
    const Pixel two[2]{color, color};
    auto factor = Widen(Load(two));
    ForPairs(count, [&](int at, auto size) {
      auto between = [&](const Column& column) {
        return Mixed(Widen(Load(upper + column.left)), Widen(Load(lower + column.left)), part);
      };
      auto &a = columns[at], &b = columns[at + (size > sizeof(Pixel))];
      Lay(to + at, Times(Across(between(a), between(b), a, b), factor), size);
    });
  }

  // The same along any line through a picture, in 65536ths of a pixel.
  struct Line {
    int x, y, stepX, stepY;
  };
  static void LayLine(Pixel* to, const Pixel* picture, int width, Line line, int count, Pixel color) {
    const Pixel two[2]{color, color};
    auto factor = Widen(Load(two));
    struct Corners {
      Words upper, lower;
      Column column, row;
    };
    auto next = [&] {
      auto* upper = picture + (line.y >> 16) * width + (line.x >> 16);
      Corners corners{
          Widen(Load(upper)), Widen(Load(upper + width)), {0, line.x >> 8 & 255}, {0, line.y >> 8 & 255}};
      line.x += line.stepX;
      line.y += line.stepY;
      return corners;
    };
    ForPairs(count, [&](int at, auto size) {
      auto a = next(), b = size > sizeof(Pixel) ? next() : a;
      auto upper = Across(a.upper, b.upper, a.column, b.column);
      auto lower = Across(a.lower, b.lower, a.column, b.column);
      Lay(to + at, Times(Mixed(upper, lower, PartsOf(a.row, b.row)), factor), size);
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
    ForPairs(count, [&](int at, auto size) { Lay(to + at, Widen(Load(from + at, size)), size); });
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
  static void Lay(Pixel* to, Words above, size_t size) {
    auto sum = above + Times(Widen(Load(to, size)), 255 - AlphaOf(above));
    // Light that is only added may pass the brightest white.
    Store(to, Narrow(sum > 255 ? Words{} + 255 : sum), size);
  }
  static Words Mixed(Words a, Words b, Words parts) { return ((a << 8) + (b - a) * parts) >> 8; }
  static Words Mixed(Words a, Words b, int part) {
    return Mixed(a, b, Words{} + static_cast<uint16_t>(part));
  }
  static Words PartsOf(const Column& a, const Column& b) {
    using Numbers = uint32_t __attribute__((vector_size(16)));
    Numbers parts{a.parts, b.parts};
    return std::bit_cast<Words>(__builtin_shufflevector(parts, parts, 0, 0, 1, 1));
  }
  // From two pixels each at a and b, those between them.
  static Words Across(Words atA, Words atB, const Column& a, const Column& b) {
    return Mixed(__builtin_shufflevector(atA, atB, 0, 1, 2, 3, 8, 9, 10, 11),
                 __builtin_shufflevector(atA, atB, 4, 5, 6, 7, 12, 13, 14, 15), PartsOf(a, b));
  }
  // Product of fractions of 255, rounded.
  static Words Times(Words a, Words b) {
    auto product = a * b + 128;
    return (product + (product >> 8)) >> 8;
  }
  static Words AlphaOf(Words w) { return __builtin_shufflevector(w, w, 3, 3, 3, 3, 7, 7, 7, 7); }
};

}  // namespace engine

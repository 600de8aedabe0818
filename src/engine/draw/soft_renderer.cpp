#include "engine/draw/soft_renderer.h"

#include <cstring>

namespace engine {
namespace {

// Two parts of a pixel side by side in one number, with room between them.
constexpr uint32_t halves = 0x00FF00FF;

uint32_t Load(const Texture::Pixel& pixel) {
  uint32_t value;
  std::memcpy(&value, &pixel, 4);
  return value;
}
void Store(Texture::Pixel& pixel, uint32_t value) { std::memcpy(&pixel, &value, 4); }

uint32_t Mix(uint32_t a, uint32_t b, uint32_t part) {
  uint32_t low = ((a & halves) * (256 - part) + (b & halves) * part) >> 8;
  uint32_t high = ((a >> 8) & halves) * (256 - part) + ((b >> 8) & halves) * part;
  return (low & halves) | (high & ~halves);
}

// Each part times `factor` of 255, rounded.
uint32_t Times(uint32_t pixel, uint32_t factor) {
  uint32_t low = (pixel & halves) * factor + 0x00800080;
  uint32_t high = ((pixel >> 8) & halves) * factor + 0x00800080;
  low = ((low + ((low >> 8) & halves)) >> 8) & halves;
  high = (high + ((high >> 8) & halves)) & ~halves;
  return low | high;
}

struct Sampler {
  explicit Sampler(const Texture& texture)
      : pixels(texture.Pixels().data()), width(texture.Width()), height(texture.Height()) {}

  // At a place in pixels, where whole numbers are the middles of pixels.
  uint32_t At(float x, float y) const {
    auto fixedX = static_cast<int>(std::floor(x * 256 + 0.5f));
    auto fixedY = static_cast<int>(std::floor(y * 256 + 0.5f));
    int left = fixedX >> 8, top = fixedY >> 8;
    auto partX = static_cast<uint32_t>(fixedX & 255), partY = static_cast<uint32_t>(fixedY & 255);
    auto upper = partX ? Mix(Texel(left, top), Texel(left + 1, top), partX) : Texel(left, top);
    if (!partY) return upper;
    auto lower = partX ? Mix(Texel(left, top + 1), Texel(left + 1, top + 1), partX) : Texel(left, top + 1);
    return Mix(upper, lower, partY);
  }
  uint32_t Texel(int x, int y) const {
    x = std::clamp(x, 0, width - 1);
    y = std::clamp(y, 0, height - 1);
    return Load(pixels[y * width + x]);
  }

  const Texture::Pixel* pixels;
  int width, height;
};

void Put(Texture::Pixel& target, uint32_t pixel, Blend blend) {
  uint32_t alpha = pixel >> 24;
  if (blend == Blend::Mask)
    Store(target, Times(Load(target), alpha));
  else if (alpha == 255)
    Store(target, pixel);
  else if (pixel != 0) {
    // Light that is only added may pass the brightest white.
    auto below = Times(Load(target), 255 - alpha);
    uint32_t low = (pixel & halves) + (below & halves);
    uint32_t high = ((pixel >> 8) & halves) + ((below >> 8) & halves);
    low |= 0x01000100 - ((low >> 8) & 0x00010001);
    high |= 0x01000100 - ((high >> 8) & 0x00010001);
    Store(target, (low & halves) | ((high & halves) << 8));
  }
}

uint32_t Tint(uint32_t pixel, const Texture::Pixel& color) {
  if (color == Texture::Pixel{255, 255, 255, 255}) return pixel;
  if (color[0] == color[3] && color[1] == color[3] && color[2] == color[3]) return Times(pixel, color[3]);
  uint32_t result = 0;
  for (int part = 0; part < 4; ++part)
    result |= uint32_t{TimesByte(static_cast<int>((pixel >> (8 * part)) & 255), color[part])} << (8 * part);
  return result;
}

// First pixel whose middle lies at or behind an edge.
int FirstAfter(float edge) { return static_cast<int>(std::ceil(edge - 0.5f)); }

// What changes evenly over a triangle: the place in the texture and the colour.
using Values = std::array<float, 6>;

Values ValuesOf(const Vertex& vertex, const Sampler& sampler) {
  return {vertex.place.x * static_cast<float>(sampler.width) - 0.5f,
          vertex.place.y * static_cast<float>(sampler.height) - 0.5f,
          static_cast<float>(vertex.color[0]),
          static_cast<float>(vertex.color[1]),
          static_cast<float>(vertex.color[2]),
          static_cast<float>(vertex.color[3])};
}

void FillTriangle(Texture& target, const Sampler& sampler, std::array<const Vertex*, 3> corners,
                  PixelBox clip, Blend blend) {
  std::sort(corners.begin(), corners.end(), [](auto* a, auto* b) {
    return std::tie(a->position.y, a->position.x) < std::tie(b->position.y, b->position.x);
  });
  auto [a, b, c] = corners;
  auto ab = b->position - a->position, ac = c->position - a->position;
  float area = ab.x * ac.y - ab.y * ac.x;
  if (area == 0) return;

  auto atA = ValuesOf(*a, sampler), atB = ValuesOf(*b, sampler), atC = ValuesOf(*c, sampler);
  Values perX, perY;
  for (size_t i = 0; i < atA.size(); ++i) {
    float alongAb = atB[i] - atA[i], alongAc = atC[i] - atA[i];
    perX[i] = (alongAb * ac.y - alongAc * ab.y) / area;
    perY[i] = (alongAc * ab.x - alongAb * ac.x) / area;
  }
  bool sameColor = a->color == b->color && a->color == c->color;

  auto crossing = [](const Vertex* from, const Vertex* to, float y) {
    float height = to->position.y - from->position.y;
    return from->position.x + (to->position.x - from->position.x) * ((y - from->position.y) / height);
  };
  int top = std::max(clip.top, FirstAfter(a->position.y));
  int bottom = std::min(clip.bottom, FirstAfter(c->position.y));
  for (int y = top; y < bottom; ++y) {
    float middle = static_cast<float>(y) + 0.5f;
    float longSide = crossing(a, c, middle);
    float shortSide = middle < b->position.y ? crossing(a, b, middle) : crossing(b, c, middle);
    int left = std::max(clip.left, FirstAfter(std::min(longSide, shortSide)));
    int right = std::min(clip.right, FirstAfter(std::max(longSide, shortSide)));
    auto* row = target.Row(y);
    for (int x = left; x < right; ++x) {
      float dx = static_cast<float>(x) + 0.5f - a->position.x, dy = middle - a->position.y;
      auto value = [&](size_t i) { return atA[i] + perX[i] * dx + perY[i] * dy; };
      auto color = a->color;
      if (!sameColor)
        for (size_t part = 0; part < 4; ++part)
          color[part] = static_cast<uint8_t>(std::clamp(value(part + 2) + 0.5f, 0.0f, 255.0f));
      Put(row[x], Tint(sampler.At(value(0), value(1)), color), blend);
    }
  }
}

// An upright rectangle of one colour, which is what most of the interface consists of.
void FillRectangle(Texture& target, const Sampler& sampler, const Vertex& from, const Vertex& to,
                   PixelBox clip, Blend blend) {
  int left = std::max(clip.left, FirstAfter(from.position.x));
  int right = std::min(clip.right, FirstAfter(to.position.x));
  int top = std::max(clip.top, FirstAfter(from.position.y));
  int bottom = std::min(clip.bottom, FirstAfter(to.position.y));
  auto start = ValuesOf(from, sampler), end = ValuesOf(to, sampler);
  float stepX = (end[0] - start[0]) / (to.position.x - from.position.x);
  float stepY = (end[1] - start[1]) / (to.position.y - from.position.y);
  for (int y = top; y < bottom; ++y) {
    float v = start[1] + (static_cast<float>(y) + 0.5f - from.position.y) * stepY;
    auto* row = target.Row(y);
    for (int x = left; x < right; ++x) {
      float u = start[0] + (static_cast<float>(x) + 0.5f - from.position.x) * stepX;
      Put(row[x], Tint(sampler.At(u, v), from.color), blend);
    }
  }
}

// Whether six indices make an upright rectangle, from its corner 0 to its corner 2.
bool IsRectangle(std::span<const Vertex> vertices, std::span<const int> six) {
  if (six[3] != six[0] || six[4] != six[2]) return false;
  auto &a = vertices[six[0]], &b = vertices[six[1]], &c = vertices[six[2]], &d = vertices[six[5]];
  return a.position.x == d.position.x && a.position.y == b.position.y && b.position.x == c.position.x &&
         c.position.y == d.position.y && a.position.x < c.position.x && a.position.y < c.position.y &&
         a.place.x == d.place.x && a.place.y == b.place.y && b.place.x == c.place.x &&
         c.place.y == d.place.y && a.color == b.color && a.color == c.color && a.color == d.color;
}

}  // namespace

void SoftRenderer::Clear(Color color, PixelBox part) {
  part = part.Within(_target->Bounds());
  auto byte = [](float value) {
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
  };
  Texture::Pixel pixel{byte(color.r * color.a), byte(color.g * color.a), byte(color.b * color.a),
                       byte(color.a)};
  for (int y = part.top; y < part.bottom; ++y)
    std::fill(_target->Row(y) + part.left, _target->Row(y) + std::max(part.left, part.right), pixel);
}

void SoftRenderer::Draw(const Texture& texture, std::span<const Vertex> vertices,
                        std::span<const int> indices, PixelBox clip, Blend blend) {
  clip = clip.Within(_target->Bounds());
  if (clip.Empty()) return;
  Sampler sampler(texture);
  while (indices.size() >= 3) {
    if (indices.size() >= 6 && IsRectangle(vertices, indices)) {
      FillRectangle(*_target, sampler, vertices[indices[0]], vertices[indices[2]], clip, blend);
      indices = indices.subspan(6);
      continue;
    }
    FillTriangle(*_target, sampler, {&vertices[indices[0]], &vertices[indices[1]], &vertices[indices[2]]},
                 clip, blend);
    indices = indices.subspan(3);
  }
}

}  // namespace engine

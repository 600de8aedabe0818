/*
 * Makes altered copies of a sprite, either toned or as a bare silhouette that is grown or blurred,
 * and keeps them with the sprite. TonedSprite and ShapeOfSprite turn their arguments into a name
 * and hand Derived a function that makes the copy, which runs only if nothing is kept under that
 * name. Such a function cuts the pixels out, changes them in memory and wraps them as a new
 * sprite. The references returned point into that store, which is emptied when it grows too large,
 * so they are for use at once.
 */
#include "engine/draw/sprite_effects.h"

#include "engine/draw/discarded.h"
#include "engine/draw/painter.h"
#include "engine/draw/soft_renderer.h"

namespace engine {
namespace {

using Pixel = Texture::Pixel;

// The one kept under that name, or a new one.
template <class Make>
const Sprite& Derived(const Sprite& sprite, const std::string& name, Make make) {
  // Colours that change all the time would fill it up.
  if (sprite.Derived.size() > 24)
    for (auto& [old, gone] : std::exchange(sprite.Derived, {})) Discard(std::move(gone));
  // If making it throws, the entry stays null and is tried again on the next call.
  auto& derived = sprite.Derived[name];
  if (!derived) derived = make();
  return *derived;
}

// The sprite's part of its texture, with a clear edge around.
std::shared_ptr<Texture> Cut(const Sprite& sprite, int edge) {
  int width = static_cast<int>(sprite.Size.x), height = static_cast<int>(sprite.Size.y);
  auto cut = std::make_shared<Texture>(width + 2 * edge, height + 2 * edge);
  int left = static_cast<int>(sprite.Corner.x);
  // Corners count from the bottom and rows from the top: in a texture 100 high, corner 10 and
  // height 30 give row 60.
  int top = sprite.Texture->Height() - static_cast<int>(sprite.Corner.y) - height;
  for (int y = 0; y < height; ++y)
    std::copy_n(sprite.Texture->Row(top + y) + left, width, cut->Row(y + edge) + edge);
  return cut;
}

// Its middle is stretched, so that a soft edge does not reach into it from both sides.
std::shared_ptr<Texture> CutSliced(const Sprite& sprite, int edge) {
  // The picture is drawn larger by two edges and gets a clear edge on each side. With a width of
  // 20 and an edge of 3 it is 26 wide within 32.
  auto size = sprite.Size + static_cast<float>(2 * edge);
  auto cut =
      std::make_shared<Texture>(static_cast<int>(size.x) + 2 * edge, static_cast<int>(size.y) + 2 * edge);
  SoftRenderer renderer;
  glm::vec2 whole{cut->Width(), cut->Height()};
  Painter painter(cut.get(), whole, Painter::ScreenView(whole), &renderer);
  auto plain = sprite;
  // Otherwise the painter would let the borders hang out of the rectangle, into the clear edge.
  plain.Overhang = glm::vec4(0);
  painter.Draw(plain, {glm::vec2(edge), whole - static_cast<float>(edge)}, Color::white, true);
  return cut;
}

// Each pixel becomes the sum of those around it, along rows or columns.
template <class Gather>
void Sweep(std::vector<float>& values, int width, int height, bool alongRows, Gather gather) {
  int lines = alongRows ? height : width, length = alongRows ? width : height;
  int step = alongRows ? 1 : width, next = alongRows ? width : 1;
  // Each line is copied before it is written back, so `gather` sees only old values.
  std::vector<float> line(static_cast<size_t>(length));
  for (int i = 0; i < lines; ++i) {
    for (int at = 0; at < length; ++at)
      line[static_cast<size_t>(at)] = values[static_cast<size_t>(i * next + at * step)];
    for (int at = 0; at < length; ++at) values[static_cast<size_t>(i * next + at * step)] = gather(line, at);
  }
}

// Takes the strongest alpha within a disc around each pixel. The time grows with the square of the
// radius.
void Grow(std::vector<float>& alpha, int width, int height, float radius) {
  auto before = alpha;
  int reach = static_cast<int>(std::ceil(radius));
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      float best = 0;
      for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx) {
          if (x + dx < 0 || y + dy < 0 || x + dx >= width || y + dy >= height) continue;
          // The rim of the disc is smooth: with radius 2, a pixel 2 away counts half.
          float near = std::clamp(radius + 0.5f - std::hypot(static_cast<float>(dx), static_cast<float>(dy)),
                                  0.0f, 1.0f);
          best = std::max(best, near * before[static_cast<size_t>((y + dy) * width + x + dx)]);
        }
      alpha[static_cast<size_t>(y * width + x)] = best;
    }
}

void Soften(std::vector<float>& alpha, int width, int height, float radius) {
  // Two averages along each axis, each reaching about half the radius, spread the shape by at most
  // radius + 1, which is the edge that ShapeOfSprite leaves. Radius 5 gives a reach of 3 and a
  // spread of 6.
  int reach = std::max(1, static_cast<int>(std::lround(radius / 2)));
  for (int pass = 0; pass < 4; ++pass)
    Sweep(alpha, width, height, pass % 2 == 0, [&](const std::vector<float>& line, int at) {
      float sum = 0;
      int length = static_cast<int>(line.size());
      // Outside counts as clear but still as part of the divisor, so the shape fades towards the
      // border.
      for (int i = at - reach; i <= at + reach; ++i)
        sum += i < 0 || i >= length ? 0 : line[static_cast<size_t>(i)];
      return sum / static_cast<float>(2 * reach + 1);
    });
}

// Works in place. The first pixel of a block is visited before the rest, takes the colour of the
// still untouched middle and passes it on to the others. A width of 64 gives blocks of 4.
void Pixelate(Texture& texture) {
  int block = std::max(2, texture.Width() / 16);
  for (int y = 0; y < texture.Height(); ++y)
    for (int x = 0; x < texture.Width(); ++x) {
      // Blocks cut off at the right or bottom may have their middle outside, so it is held to the
      // last pixel.
      auto middle = [&](int at, int end) { return std::min(at / block * block + block / 2, end - 1); };
      if (x % block || y % block)
        texture.Row(y)[x] = texture.Row(y / block * block)[x / block * block];
      else
        texture.Row(y)[x] = texture.Row(middle(y, texture.Height()))[middle(x, texture.Width())];
    }
}

}  // namespace

Color Toned(Color color, ImageTone tone) {
  // The weights add up to 1, so white stays white.
  float light = 0.299f * color.r + 0.587f * color.g + 0.114f * color.b;
  if (tone == ImageTone::Grayscale) return {light, light, light, color.a};
  if (tone == ImageTone::Sepia) return {light, light * 0.82f, light * 0.60f, color.a};
  if (tone == ImageTone::Nega) return {1 - color.r, 1 - color.g, 1 - color.b, color.a};
  return color;
}

const Sprite& TonedSprite(const Sprite& sprite, ImageTone tone, Color color) {
  // The alpha of the colour is in neither the name nor the pixels, so a picture that fades keeps
  // using one copy.
  auto name = fmt::format("{} {}", static_cast<int>(tone), color.WithAlpha(1).Format());
  return Derived(sprite, name, [&] {
    auto texture = Cut(sprite, 0);
    if (tone == ImageTone::Pixel) Pixelate(*texture);
    for (int y = 0; y < texture->Height(); ++y)
      for (int x = 0; x < texture->Width(); ++x) {
        auto& pixel = texture->Row(y)[x];
        auto toned = Toned(texture->At(x, y) * color.WithAlpha(1), tone);
        // Brings the colour back to its stored form, multiplied by alpha: 0.5 at alpha 200 becomes
        // 100. Alpha itself is kept.
        auto part = [&](float value) {
          return static_cast<uint8_t>(std::clamp(value, 0.0f, 1.0f) * pixel[3] + 0.5f);
        };
        pixel = {part(toned.r), part(toned.g), part(toned.b), pixel[3]};
      }
    auto made = Sprite::Of(texture, {0, 0}, sprite.Size, sprite.Border);
    made->Overhang = sprite.Overhang;
    return made;
  });
}

const Sprite& ShapeOfSprite(const Sprite& sprite, float grown, bool soft) {
  // Whole steps from 0 to 32 keep a growing outline from filling the store with nearly equal
  // copies.
  grown = std::clamp(std::round(grown), 0.0f, 32.0f);
  return Derived(sprite, fmt::format("{} {}", soft ? "soft" : "hard", grown), [&] {
    int edge = static_cast<int>(grown) + 1;
    auto texture = sprite.HasBorder() ? CutSliced(sprite, edge) : Cut(sprite, edge);
    int width = texture->Width(), height = texture->Height();
    std::vector<float> alpha;
    for (auto& pixel : texture->Pixels()) alpha.push_back(pixel[3]);
    if (soft && grown > 0) Soften(alpha, width, height, grown);
    if (!soft && grown > 0) Grow(alpha, width, height, grown);
    // Blurring thins the shape out, so it is strengthened again and cut off at 255.
    float strength = soft ? 1.5f : 1;
    // All four parts get the same value: white multiplied by its alpha, ready to be tinted.
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x)
        texture->Row(y)[x].fill(static_cast<uint8_t>(
            std::min(255.0f, alpha[static_cast<size_t>(y * width + x)] * strength + 0.5f)));
    // The clear edge and the room for the blur on the inner side both belong to the part that is
    // not stretched.
    auto border = sprite.HasBorder() ? sprite.Border + static_cast<float>(2 * edge) : glm::vec4(0);
    auto made = Sprite::Of(texture, {0, 0}, {width, height}, border);
    // The added edge hangs outside the rectangle, so the silhouette lines up with the sprite when
    // both fill the same one.
    made->Overhang = sprite.Overhang + static_cast<float>(edge);
    return made;
  });
}

}  // namespace engine

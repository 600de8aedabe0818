#include "engine/draw/builtin_sprites.h"

#include "engine/draw/builtin_signs.h"
#include "engine/draw/stand_in.h"
#include "engine/draw/texture_packer.h"

namespace engine {
namespace {

using namespace shapes;

using Painting = std::function<Ink(vec2)>;

// `painting` gets points in pixels from the sprite's middle, y upwards. The loops write one pixel
// beyond the box on each side, so the packer has to leave that much room around it.
Shared<Sprite> Paint(vec2 size, vec4 border, vec4 overhang, const Painting& painting) {
  int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
  auto [texture, box] = TexturePacker::Add(width, height);
  auto byte = [](float value) {
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
  };
  // The pixels around it repeat its edge, so that it can be stretched.
  for (int y = -1; y <= height; ++y)
    for (int x = -1; x <= width; ++x) {
      // Texture rows run downwards and paintings upwards, so y is turned. In a sprite 4 high, row
      // 0 gives 3.5, which is 1.5 above the middle; row -1 is clamped to the same.
      vec2 place{std::clamp(x, 0, width - 1) + 0.5f, height - std::clamp(y, 0, height - 1) - 0.5f};
      auto ink = painting(place - size * 0.5f);
      auto light = byte(ink.light);
      texture->Row(box.top + y)[box.left + x] = {light, light, light, byte(ink.alpha)};
    }
  texture->MarkChanged({box.left - 1, box.top - 1, box.right + 1, box.bottom + 1});
  auto sprite = Sprite::Of(texture, {box.left, texture->Height() - box.bottom}, size, border);
  sprite->Overhang = overhang;
  sprite->IsGrey = true;
  return sprite;
}

// ── Surfaces ──

constexpr float overhang = 14;

// The border has to hold the overhang and the whole corner, or stretching would bend the curve: 14
// + 26 = 40, within 44.
Shared<Sprite> Card() {
  vec2 half{60, 90};
  return Paint(half * 2.0f + 2 * overhang, vec4(44, 44, 44, 44), vec4(overhang), [=](vec2 p) {
    float body = Slab(p, {0, 0}, half, 26);
    float height = (p.y + half.y) / (2 * half.y);
    Ink ink;
    ink.Shade(Slab(p, {0, -5}, half - 4.0f, 24), 2 * overhang, 0.38f);
    ink.Add(body, 0.80f);     // the rim
    ink.Add(body + 2, 1.0f);  // lit from above
    ink.Add(Slab(p, {0, -1.5f}, half - vec2(2, 3.5f), 23), 0.95f + 0.04f * height);
    return ink;
  });
}

// The face ends at 3 - 52.5 = -49.5 and the base at -60, so 10.5 pixels of the darker base show
// below as the key's thickness.
Shared<Sprite> Key() {
  vec2 half{60, 60};
  return Paint(half * 2.0f + 2 * overhang, vec4(46, 48, 46, 42), vec4(overhang), [=](vec2 p) {
    float height = (p.y + half.y) / (2 * half.y);
    Ink ink;
    ink.Shade(Slab(p, {0, -6}, half - 5.0f, 24), 2 * overhang, 0.42f);
    ink.Add(Slab(p, {0, 0}, half, 27), 0.50f);                    // its thickness
    ink.Add(Slab(p, {0, 4.5f}, half - vec2(1.5f, 6), 25), 1.0f);  // a bright upper edge
    ink.Add(Slab(p, {0, 3.0f}, half - vec2(3.5f, 7.5f), 23), 0.85f + 0.13f * height);
    return ink;
  });
}

// Each layer is lighter, smaller and set lower than the last. The innermost leaves 8 pixels of rim
// above and 2 below, which makes it look sunken.
Shared<Sprite> Hollow() {
  vec2 half{32, 32};
  return Paint(half * 2.0f, vec4(24), vec4(0), [=](vec2 p) {
    float body = Slab(p, {0, 0}, half, 18);
    Ink ink;
    ink.Add(body, 0.62f);
    ink.Add(Slab(p, {0, -1.5f}, half - vec2(2, 2.5f), 16), 0.80f);
    ink.Add(Slab(p, {0, -3}, half - vec2(2.5f, 5), 15), 0.88f);
    return ink;
  });
}

Shared<Sprite> Bevelled() {
  vec2 half{48, 48};
  return Paint(half * 2.0f, vec4(26, 30, 26, 30), vec4(0), [=](vec2 p) {
    float height = (p.y + half.y) / (2 * half.y);
    Ink ink;
    ink.Add(Slab(p, {0, 0}, half, 20), 0.62f);
    ink.Add(Slab(p, {0, 0}, half - 3.0f, 17), 1.0f);
    ink.Add(Slab(p, {0, -1}, half - vec2(5, 6), 15), 0.74f + 0.2f * height);
    return ink;
  });
}

// Whatever the radius, 4 pixels between the borders are left to stretch: for 24 the sprite is 56
// wide, with borders of 26.
Shared<Sprite> Rounded(float radius) {
  vec2 half{radius + 4, radius + 4};
  return Paint(half * 2.0f, vec4(radius + 2), vec4(0),
               [=](vec2 p) { return Ink().Add(Slab(p, {0, 0}, half, radius), 1); });
}

// The inner radius is smaller by the same 4 pixels as the inner half size, which keeps the line
// equally thick round the corners.
Shared<Sprite> Outline() {
  vec2 half{32, 32};
  return Paint(half * 2.0f, vec4(28), vec4(0), [=](vec2 p) {
    return Ink().Add(Cut(Slab(p, {0, 0}, half, 24), Slab(p, {0, 0}, half - 4.0f, 20)), 1);
  });
}

Shared<Sprite> SoftShadow() {
  vec2 half{50, 50};
  return Paint(half * 2.0f, vec4(44), vec4(20),
               [=](vec2 p) { return Ink().Shade(Slab(p, {0, 0}, half - 20.0f, 16), 40, 0.6f); });
}

// Lit from above. Its light depends on the height alone, so that its halves fit the ends of a limb.
Shared<Sprite> Clay(float radius) {
  // The 2 extra pixels leave room for the circle's edge. The sine is about 1 at the top and -0.97
  // at the bottom, so the light falls from 1 to about 0.76.
  return Paint(vec2(2 * radius + 2), vec4(0), vec4(0), [=](vec2 p) {
    float height = std::clamp(p.y / radius, -1.0f, 1.0f);
    return Ink().Add(Circle(p, {0, 0}, radius), 0.88f + 0.12f * std::sin(height * 1.7f - 0.1f));
  });
}

Shared<Sprite> Light() {
  return Paint(vec2(128), vec4(0), vec4(0), [](vec2 p) {
    // Falls from 1 in the middle to 0 at 64 pixels, and is held at 0 in the corners, which lie
    // farther out. The smoothing below flattens both ends: 0.25 becomes 0.16.
    float part = std::max(0.0f, 1 - glm::length(p) / 64);
    return Ink().Add(-1, 1, part * part * (3 - 2 * part));
  });
}

// `alpha` by height, from 0 to 1.
Shared<Sprite> Fading(float (*alpha)(float)) {
  return Paint(vec2(4, 128), vec4(0), vec4(0),
               [=](vec2 p) { return Ink().Add(-1, 1, alpha((p.y + 64) / 128)); });
}

Shared<Sprite> Make(std::string_view name) {
  if (name == "White") return Paint(vec2(4), vec4(0), vec4(0), [](vec2) { return Ink().Add(-1, 1); });
  if (name == "Panel") return Card();
  if (name == "Button") return Key();
  if (name == "Inset") return Hollow();
  if (name == "Tile") return Bevelled();
  if (name == "Frame") return Outline();
  if (name == "Round") return Rounded(24);
  if (name == "Pill") return Rounded(60);
  if (name == "Shadow") return SoftShadow();
  if (name == "Glow") return Light();
  if (name == "Beam")
    return Fading([](float height) { return std::clamp(2 - 4 * std::abs(height - 0.5f), 0.0f, 1.0f); });
  if (name == "Ball") return Clay(32);
  if (name == "LargeBall") return Clay(160);
  if (name == "Gradient") return Fading([](float height) { return 1 - height; });
  if (name == "Shine")
    return Fading([](float height) { return std::pow(1 - std::abs(2 * height - 1), 2.0f); });
  auto* sign = FindSign(name);
  if (!sign) return nullptr;
  // Signs are painted in a square of 96 units, so a pixel at 64 becomes 48.
  return Paint(vec2(signSize), vec4(0), vec4(0), [=](vec2 pixel) { return sign(pixel * (96 / signSize)); });
}

// Also finds the sprites of an atlas by the path of both.
struct SpriteSource : AssetSource {
  // Emoji names are tried before the slash counts. A path such as "a/b/c" loads the atlas "a/b"
  // and asks it for "c"; one without a slash names a built-in sprite.
  AssetRef Load(const std::string& path, AssetKind kind) override {
    if (kind != AssetKind::Sprite) return nullptr;
    auto slash = path.rfind('/');
    if (IsEmojiName(path)) return Sprite::StandIn(path);
    if (slash == path.npos) return FindBuiltinSprite(path);
    auto atlas = LoadAsset<Atlas>(path.substr(0, slash));
    return atlas ? atlas->Find(std::string_view(path).substr(slash + 1)) : nullptr;
  }
};
[[maybe_unused]] const bool builtinSpritesRegistered =
    (AddAssetSource(std::make_shared<SpriteSource>()), true);

}  // namespace

// Unknown names aren't kept, so each request for one goes through Make again.
Shared<Sprite> FindBuiltinSprite(std::string_view name) {
  // The sprites live as long as the texture that holds them.
  static auto& made = *new std::map<std::string, Shared<Sprite>, std::less<>>();
  if (auto found = made.find(name); found != made.end()) return found->second;
  auto sprite = Make(name);
  if (!sprite) return nullptr;
  sprite->SetPath(std::string(name));
  return made[std::string(name)] = sprite;
}

}  // namespace engine

#include "engine/draw/builtin_sprites.h"

#include "engine/draw/texture_packer.h"

namespace engine {
namespace {

using glm::vec2;
using glm::vec4;

// ── Distances to the edge of a shape: negative inside. y points up. ──

float Circle(vec2 p, vec2 center, float radius) { return glm::distance(p, center) - radius; }
float Box(vec2 p, vec2 center, vec2 half, float radius = 0) {
  auto d = glm::abs(p - center) - half + radius;
  return glm::length(glm::max(d, 0.0f)) + std::min(std::max(d.x, d.y), 0.0f) - radius;
}
float Line(vec2 p, vec2 from, vec2 to, float width) {
  auto along = to - from;
  float part = std::clamp(glm::dot(p - from, along) / glm::dot(along, along), 0.0f, 1.0f);
  return glm::distance(p, from + along * part) - width / 2;
}
float Polygon(vec2 p, std::initializer_list<vec2> corners) {
  float nearest = 1e9f;
  bool inside = false;
  auto previous = *(corners.end() - 1);
  for (auto corner : corners) {
    nearest = std::min(nearest, Line(p, previous, corner, 0));
    if ((corner.y > p.y) != (previous.y > p.y) &&
        p.x < (previous.x - corner.x) * (p.y - corner.y) / (previous.y - corner.y) + corner.x)
      inside = !inside;
    previous = corner;
  }
  return inside ? -nearest : nearest;
}
float Star(vec2 p, float points, float outer, float inner) {
  float sector = glm::two_pi<float>() / points;
  float angle = std::atan2(p.x, p.y);
  angle = std::abs(angle - sector * std::round(angle / sector));
  vec2 folded = vec2(std::sin(angle), std::cos(angle)) * glm::length(p);
  vec2 tip{0, outer}, notch = vec2(std::sin(sector / 2), std::cos(sector / 2)) * inner;
  auto edge = glm::normalize(notch - tip);
  float side = (folded.x - tip.x) * -edge.y + (folded.y - tip.y) * edge.x;
  float off = Line(folded, tip, notch, 0);
  return side > 0 ? off : -off;
}
float Cut(float shape, float hole) { return std::max(shape, -hole); }

float Covered(float distance) { return std::clamp(0.5f - distance, 0.0f, 1.0f); }

// Grey and its alpha, laid one over the other.
struct Ink {
  float light = 0, alpha = 0;  // light is multiplied by alpha

  Ink& Add(float distance, float tone, float strength = 1) {
    float part = Covered(distance) * strength;
    light = light * (1 - part) + tone * part;
    alpha = alpha * (1 - part) + part;
    return *this;
  }
  // As dark as the shape is near.
  Ink& Shade(float distance, float softness, float strength) {
    float part = std::clamp(0.5f - distance / softness, 0.0f, 1.0f);
    return Add(-1, 0, part * part * (3 - 2 * part) * strength);
  }
};

using Painting = std::function<Ink(vec2)>;

std::shared_ptr<Sprite> Paint(vec2 size, vec4 border, vec4 overhang, const Painting& painting) {
  int width = static_cast<int>(size.x), height = static_cast<int>(size.y);
  auto [texture, box] = TexturePacker::Add(width, height);
  auto byte = [](float value) {
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 1.0f) * 255));
  };
  // The pixels around it repeat its edge, so that it can be stretched.
  for (int y = -1; y <= height; ++y)
    for (int x = -1; x <= width; ++x) {
      vec2 place{std::clamp(x, 0, width - 1) + 0.5f, height - std::clamp(y, 0, height - 1) - 0.5f};
      auto ink = painting(place - size * 0.5f);
      auto light = byte(ink.light);
      texture->Row(box.top + y)[box.left + x] = {light, light, light, byte(ink.alpha)};
    }
  texture->MarkChanged({box.left - 1, box.top - 1, box.right + 1, box.bottom + 1});
  auto sprite = Sprite::Of(texture, {box.left, texture->Height() - box.bottom}, size, border);
  sprite->Overhang = overhang;
  return sprite;
}

// ── Surfaces ──

constexpr float overhang = 14;

std::shared_ptr<Sprite> Card() {
  vec2 half{60, 90};
  return Paint(half * 2.0f + 2 * overhang, vec4(44, 44, 44, 44), vec4(overhang), [=](vec2 p) {
    float body = Box(p, {0, 0}, half, 26);
    float height = (p.y + half.y) / (2 * half.y);
    Ink ink;
    ink.Shade(Box(p, {0, -5}, half - 4.0f, 24), 2 * overhang, 0.38f);
    ink.Add(body, 0.80f);     // the rim
    ink.Add(body + 2, 1.0f);  // lit from above
    ink.Add(Box(p, {0, -1.5f}, half - vec2(2, 3.5f), 23), 0.95f + 0.04f * height);
    return ink;
  });
}

std::shared_ptr<Sprite> Key() {
  vec2 half{60, 60};
  return Paint(half * 2.0f + 2 * overhang, vec4(46, 48, 46, 42), vec4(overhang), [=](vec2 p) {
    float height = (p.y + half.y) / (2 * half.y);
    Ink ink;
    ink.Shade(Box(p, {0, -6}, half - 5.0f, 24), 2 * overhang, 0.42f);
    ink.Add(Box(p, {0, 0}, half, 27), 0.50f);                    // its thickness
    ink.Add(Box(p, {0, 4.5f}, half - vec2(1.5f, 6), 25), 1.0f);  // a bright upper edge
    ink.Add(Box(p, {0, 3.0f}, half - vec2(3.5f, 7.5f), 23), 0.85f + 0.13f * height);
    return ink;
  });
}

std::shared_ptr<Sprite> Hollow() {
  vec2 half{32, 32};
  return Paint(half * 2.0f, vec4(24), vec4(0), [=](vec2 p) {
    float body = Box(p, {0, 0}, half, 18);
    Ink ink;
    ink.Add(body, 0.62f);
    ink.Add(Box(p, {0, -1.5f}, half - vec2(2, 2.5f), 16), 0.80f);
    ink.Add(Box(p, {0, -3}, half - vec2(2.5f, 5), 15), 0.88f);
    return ink;
  });
}

std::shared_ptr<Sprite> Rounded(float radius) {
  vec2 half{radius + 4, radius + 4};
  return Paint(half * 2.0f, vec4(radius + 2), vec4(0),
               [=](vec2 p) { return Ink().Add(Box(p, {0, 0}, half, radius), 1); });
}

std::shared_ptr<Sprite> Outline() {
  vec2 half{32, 32};
  return Paint(half * 2.0f, vec4(28), vec4(0), [=](vec2 p) {
    return Ink().Add(Cut(Box(p, {0, 0}, half, 24), Box(p, {0, 0}, half - 4.0f, 20)), 1);
  });
}

std::shared_ptr<Sprite> SoftShadow() {
  vec2 half{50, 50};
  return Paint(half * 2.0f, vec4(44), vec4(20),
               [=](vec2 p) { return Ink().Shade(Box(p, {0, 0}, half - 20.0f, 16), 40, 0.6f); });
}

std::shared_ptr<Sprite> Light() {
  return Paint(vec2(128), vec4(0), vec4(0), [](vec2 p) {
    float part = std::max(0.0f, 1 - glm::length(p) / 64);
    return Ink().Add(-1, 1, part * part * (3 - 2 * part));
  });
}

// `alpha` by height, from 0 to 1.
std::shared_ptr<Sprite> Fading(float (*alpha)(float)) {
  return Paint(vec2(4, 128), vec4(0), vec4(0),
               [=](vec2 p) { return Ink().Add(-1, 1, alpha((p.y + 64) / 128)); });
}

// ── Signs, in a square from -48 to 48 ──

struct Sign {
  std::string_view name;
  Ink (*paint)(vec2);
};

constexpr Sign signs[] = {
    {"Circle", [](vec2 p) { return Ink().Add(Circle(p, {0, 0}, 47), 1); }},
    {"Ring", [](vec2 p) { return Ink().Add(std::abs(Circle(p, {0, 0}, 42)) - 5, 1); }},
    {"Star",
     [](vec2 p) {
       return Ink()
           .Add(Star(p - vec2(0, -2), 5, 40, 19) - 6, 0.78f)
           .Add(Star(p - vec2(0, -1), 5, 37, 18) - 3, 1);
     }},
    {"Heart",
     [](vec2 p) {
       p.x = std::abs(p.x);
       return Ink().Add(
           std::min(Circle(p, {20, 14}, 24), Polygon(p, {{0, 24}, {37, -3}, {0, -42}, {-1, -42}})), 1);
     }},
    {"Coin",
     [](vec2 p) {
       return Ink()
           .Add(Circle(p, {0, 0}, 45), 0.72f)
           .Add(Circle(p, {0, 1}, 42), 1)
           .Add(Circle(p, {0, 0}, 32), 0.78f)
           .Add(Circle(p, {0, -1.5f}, 30), 0.90f)
           .Add(Star(p, 4, 22, 8) - 2, 1);
     }},
    {"Gem",
     [](vec2 p) {
       return Ink()
           .Add(Polygon(p, {{-24, 34}, {24, 34}, {42, 10}, {0, -40}, {-42, 10}}) - 4, 0.70f)
           .Add(Polygon(p, {{-24, 34}, {0, 34}, {-15, 10}, {-42, 10}}) + 0.5f, 1)
           .Add(Polygon(p, {{0, 34}, {24, 34}, {42, 10}, {15, 10}}) + 0.5f, 0.84f)
           .Add(Polygon(p, {{0, 34}, {15, 10}, {-15, 10}}) + 0.5f, 0.93f)
           .Add(Polygon(p, {{-42, 10}, {-15, 10}, {0, -40}}) + 0.5f, 0.88f)
           .Add(Polygon(p, {{-15, 10}, {15, 10}, {0, -40}}) + 0.5f, 0.97f)
           .Add(Polygon(p, {{15, 10}, {42, 10}, {0, -40}}) + 0.5f, 0.78f);
     }},
    {"Lock",
     [](vec2 p) {
       float shackle = std::max(std::abs(Circle(p, {0, 12}, 20)) - 5, -(p.y - 12));
       shackle =
           std::min(shackle, std::min(Line(p, {-20, 12}, {-20, 0}, 10), Line(p, {20, 12}, {20, 0}, 10)));
       float hole = std::min(Circle(p, {0, -14}, 7), Line(p, {0, -14}, {0, -26}, 6));
       return Ink().Add(std::min(shackle, Cut(Box(p, {0, -18}, {33, 24}, 8), hole)), 1);
     }},
    {"Gear",
     [](vec2 p) {
       float angle = std::atan2(p.y, p.x), sector = glm::two_pi<float>() / 8;
       angle -= sector * std::round(angle / sector);
       vec2 folded = vec2(std::cos(angle), std::sin(angle)) * glm::length(p);
       float body = std::min(Circle(p, {0, 0}, 33), Box(folded, {34, 0}, {10, 8}, 3));
       return Ink().Add(Cut(body, Circle(p, {0, 0}, 14)), 1);
     }},
    {"Check",
     [](vec2 p) {
       return Ink().Add(std::min(Line(p, {-32, 0}, {-10, -24}, 14), Line(p, {-10, -24}, {34, 26}, 14)), 1);
     }},
    {"Cross",
     [](vec2 p) {
       return Ink().Add(std::min(Line(p, {-28, -28}, {28, 28}, 14), Line(p, {-28, 28}, {28, -28}, 14)), 1);
     }},
    {"Plus",
     [](vec2 p) {
       return Ink().Add(std::min(Line(p, {-32, 0}, {32, 0}, 15), Line(p, {0, -32}, {0, 32}, 15)), 1);
     }},
    {"Minus", [](vec2 p) { return Ink().Add(Line(p, {-32, 0}, {32, 0}, 15), 1); }},
    {"Arrow",
     [](vec2 p) {
       return Ink().Add(std::min(Line(p, {-14, 32}, {18, 0}, 15), Line(p, {18, 0}, {-14, -32}, 15)), 1);
     }},
    {"Menu",
     [](vec2 p) {
       return Ink().Add(std::min({Line(p, {-30, 24}, {30, 24}, 12), Line(p, {-30, 0}, {30, 0}, 12),
                                  Line(p, {-30, -24}, {30, -24}, 12)}),
                        1);
     }},
    {"Bell",
     [](vec2 p) {
       float bell =
           std::min(Circle(p, {0, 12}, 24), Polygon(p, {{-24, 12}, {24, 12}, {32, -20}, {-32, -20}}) - 3);
       return Ink().Add(std::min({bell, Circle(p, {0, 38}, 6), Cut(Circle(p, {0, -28}, 11), -26 - p.y)}), 1);
     }},
    {"Mail",
     [](vec2 p) {
       float flap = std::min(Line(p, {-38, 24}, {0, -4}, 5), Line(p, {38, 24}, {0, -4}, 5));
       return Ink().Add(Box(p, {0, 0}, {42, 30}, 7), 1).Add(flap, 0.55f);
     }},
    {"Bag",
     [](vec2 p) {
       float handle = std::max(std::abs(Circle(p, {0, 20}, 16)) - 4, -(p.y - 18));
       return Ink()
           .Add(std::min(handle, Polygon(p, {{-32, 18}, {32, 18}, {38, -36}, {-38, -36}}) - 4), 1)
           .Add(std::min(Circle(p, {-16, 8}, 4), Circle(p, {16, 8}, 4)), 0.55f);
     }},
    {"Sword",
     [](vec2 p) {
       vec2 turned{(p.x - p.y) * 0.7071f, (p.x + p.y) * 0.7071f};
       float blade = Polygon(turned, {{-7, -18}, {7, -18}, {7, 42}, {0, 54}, {-7, 42}}) - 1;
       return Ink()
           .Add(blade, 1)
           .Add(Polygon(turned, {{0, -18}, {7, -18}, {7, 42}, {0, 54}}), 0.78f)
           .Add(std::min(Box(turned, {0, -22}, {20, 5}, 3), Line(turned, {0, -24}, {0, -46}, 9)), 0.68f);
     }},
    {"Shield",
     [](vec2 p) {
       auto shape = [](vec2 at) {
         return std::max(Circle(at, {-24, 10}, 62), std::max(Circle(at, {24, 10}, 62), at.y - 34));
       };
       return Ink().Add(shape(p), 0.72f).Add(shape(p) + 6, 1).Add(std::max(shape(p) + 6, -p.x), 0.86f);
     }},
    {"Home",
     [](vec2 p) {
       float house = std::min(Polygon(p, {{0, 36}, {40, 2}, {-40, 2}}) - 4, Box(p, {0, -16}, {28, 22}, 4));
       return Ink().Add(Cut(house, Box(p, {0, -26}, {9, 14}, 2)), 1);
     }},
    {"Person",
     [](vec2 p) {
       return Ink().Add(std::min(Circle(p, {0, 20}, 19), std::max(Circle(p, {0, -42}, 38), -42 - p.y)), 1);
     }},
    {"Clock",
     [](vec2 p) {
       float hands = std::min(Line(p, {0, 0}, {0, 24}, 8), Line(p, {0, 0}, {16, -10}, 8));
       return Ink().Add(std::min(std::abs(Circle(p, {0, 0}, 38)) - 5, hands), 1);
     }},
    {"Search",
     [](vec2 p) {
       return Ink().Add(std::min(std::abs(Circle(p, {-8, 8}, 25)) - 5, Line(p, {12, -12}, {34, -34}, 13)), 1);
     }},
};

std::shared_ptr<Sprite> Make(std::string_view name) {
  if (name == "White") return Paint(vec2(4), vec4(0), vec4(0), [](vec2) { return Ink{1, 1}; });
  if (name == "Panel") return Card();
  if (name == "Button") return Key();
  if (name == "Inset") return Hollow();
  if (name == "Frame") return Outline();
  if (name == "Round") return Rounded(24);
  if (name == "Pill") return Rounded(60);
  if (name == "Shadow") return SoftShadow();
  if (name == "Glow") return Light();
  if (name == "Gradient") return Fading([](float height) { return 1 - height; });
  if (name == "Shine")
    return Fading([](float height) { return std::pow(1 - std::abs(2 * height - 1), 2.0f); });
  for (auto& sign : signs)
    if (sign.name == name) return Paint(vec2(96), vec4(0), vec4(0), sign.paint);
  return nullptr;
}

// Also finds the sprites of an atlas by the path of both.
struct SpriteSource : AssetSource {
  AssetRef Load(const std::string& path, AssetKind kind) override {
    if (kind != AssetKind::Sprite) return nullptr;
    auto slash = path.rfind('/');
    if (slash == path.npos) return FindBuiltinSprite(path);
    auto atlas = LoadAsset<Atlas>(path.substr(0, slash));
    return atlas ? atlas->Find(std::string_view(path).substr(slash + 1)) : nullptr;
  }
};
[[maybe_unused]] const bool registered = (AddAssetSource(std::make_shared<SpriteSource>()), true);

}  // namespace

std::shared_ptr<Sprite> FindBuiltinSprite(std::string_view name) {
  // They live as long as the texture that holds them.
  static auto& made = *new std::map<std::string, std::shared_ptr<Sprite>, std::less<>>();
  if (auto found = made.find(name); found != made.end()) return found->second;
  auto sprite = Make(name);
  if (!sprite) return nullptr;
  sprite->SetPath(std::string(name));
  return made[std::string(name)] = sprite;
}

}  // namespace engine

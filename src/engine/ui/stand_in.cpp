/*
 * Draws a tile in place of a sprite, with everything derived from the missing sprite's name.
 * LookOf works out the colours, sign and initials at the first request for a name and keeps them
 * for later draws. DrawStandIn paints the tile and then the sign, or the initials if there is no
 * sign.
 */
#include "engine/ui/stand_in.h"

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/text_layout.h"

namespace engine {
namespace {

struct Known {
  std::string_view word, sign;
  Color color;
};
// Words are lowercase, as they are sought anywhere in the lowercased name. Order counts: the first
// entry that yields a sign wins, so "gem_lock" shows a gem.
constexpr Known known[] = {
    {"coin", "Coin", {1.0f, 0.80f, 0.25f}},    {"gold", "Coin", {1.0f, 0.80f, 0.25f}},
    {"gem", "Gem", {0.45f, 0.75f, 1.0f}},      {"moonstone", "Gem", {0.62f, 0.72f, 1.0f}},
    {"onyx", "Gem", {0.55f, 0.45f, 0.75f}},    {"star", "Star", {1.0f, 0.82f, 0.30f}},
    {"heart", "Heart", {1.0f, 0.42f, 0.48f}},  {"lock", "Lock", {0.85f, 0.85f, 0.9f}},
    {"mail", "Mail", {0.95f, 0.93f, 0.85f}},   {"sword", "Sword", {0.85f, 0.9f, 1.0f}},
    {"shield", "Shield", {0.6f, 0.8f, 1.0f}},  {"check", "Check", {0.5f, 0.95f, 0.55f}},
    {"setting", "Gear", {0.8f, 0.84f, 0.92f}}, {"arrow", "Arrow", {1, 1, 1}},
};

Color FromHue(float hue, float strength, float light) {
  auto part = [&](float shift) {
    // Each channel is the same wave, shifted by a third of the circle. Hue 0 gives 1, 0, 0, which
    // a strength of 0.45 and a light of 0.62 turn into 0.62, 0.341, 0.341.
    float wave = std::abs(std::fmod(hue + shift, 1.0f) * 6 - 3) - 1;
    return light * (1 - strength + strength * std::clamp(wave, 0.0f, 1.0f));
  };
  return {part(0), part(2 / 3.0f), part(1 / 3.0f)};
}

uint32_t HashOf(std::string_view name) {
  uint32_t hash = 2166136261u;
  // This is FNV-1a, with unsigned overflow wrapping as intended. Unlike std::hash it doesn't
  // depend on the standard library, so a name keeps its colour across platforms.
  for (unsigned char letter : name) hash = (hash ^ letter) * 16777619u;
  return hash ^ (hash >> 15);
}

struct Look {
  std::shared_ptr<Sprite> sign;
  Color signColor;
  Color tile;
  std::string initials;
  float textSize = 0;
  TextLayout text;  // of the size last drawn
};

// "Icon_Character_Luna_02" → "CL02".
std::string InitialsOf(std::string_view name) {
  std::string initials, number;
  char previous = '_';
  bool firstPart = true;
  // An empty name or a trailing underscore gives one empty part; at then passes the size and ends
  // the loop.
  for (size_t at = 0; at <= name.size();) {
    auto end = std::min(name.find('_', at), name.size());
    auto part = name.substr(at, end - at);
    at = end + 1;
    bool says =
        !(firstPart && (part == "Icon" || part == "Ico" || part == "Img" || part == "Image" || part == "UI"));
    firstPart = false;
    if (!says) continue;
    for (char letter : part) {
      bool digit = letter >= '0' && letter <= '9';
      // A word starts after an underscore, or at a capital that follows a lowercase letter:
      // "LunaMoon" gives LM, "HUD" just H.
      bool starts = previous == '_' || (letter >= 'A' && letter <= 'Z' && previous >= 'a');
      if (digit)
        number += letter;
      else if (starts && initials.size() < 3)
        initials += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
      previous = letter;
    }
    previous = '_';
  }
  // Leading zeros go: 02 becomes 2. For 000 nothing is found, and the minimum with the length
  // erases them all.
  number.erase(0, std::min(number.find_first_not_of('0'), number.size()));
  // The last digits tell numbered names apart best, so 12345 leaves 345.
  if (number.size() > 3) number.erase(0, number.size() - 3);
  return initials + number;
}

Look& LookOf(const std::string& name) {
  // Never destroyed, so it can still be used while the program shuts down. The map leaves its
  // elements in place as it grows, so returned references stay valid.
  static auto& looks = *new std::unordered_map<std::string, Look>();
  auto [found, isNew] = looks.try_emplace(name);
  auto& look = found->second;
  if (!isNew) return look;
  std::string lower = name;
  for (char& letter : lower) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  for (auto& each : known)
    if (!look.sign && lower.find(each.word) != lower.npos) {
      look.sign = FindBuiltinSprite(each.sign);
      look.signColor = each.color;
    }
  auto hash = HashOf(name);
  // The tile is darker behind a sign, to set it off.
  look.tile = FromHue(static_cast<float>(hash % 360) / 360, 0.45f, look.sign ? 0.38f : 0.62f);
  look.initials = InitialsOf(name);
  return look;
}

}  // namespace

void DrawStandIn(Painter& painter, const Sprite& sprite, Box box, Color color) {
  auto& look = LookOf(sprite.Missing);
  auto size = box.Size();
  float smaller = std::min(size.x, size.y);
  if (smaller <= 0) return;
  static auto& round = *new std::shared_ptr<Sprite>(FindBuiltinSprite("Round"));
  painter.Draw(*round, box, look.tile * color, true, std::clamp(smaller / 160, 0.2f, 1.0f));
  if (look.sign) {
    auto half = glm::vec2(smaller * 0.38f);
    return painter.Draw(*look.sign, {box.Center() - half, box.Center() + half}, look.signColor * color);
  }
  if (look.initials.empty()) return;
  // The tightest limit counts: three initials on a tile of 200 by 100 allow 50 by height and 80 by
  // width, so 50 is taken.
  float letters =
      std::min({smaller * 0.5f, size.x * 1.2f / static_cast<float>(look.initials.size()), 160.0f});
  if (letters != look.textSize) {
    look.textSize = letters;
    look.text.Build(look.initials, {.bold = true, .size = letters, .wrap = false, .tags = false}, size);
  }
  painter.DrawText(look.text, {box.min.x, box.max.y}, {.color = {1, 1, 1, 0.92f * color.a}});
}

}  // namespace engine

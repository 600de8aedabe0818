/*
 * Reads colours from text, writes them back and blends them. Names are looked up in a fixed table
 * first, then through the parseName hook. Parts are floats but text holds bytes, so Format rounds
 * to the nearest 255th.
 */
#include "engine/core/color.h"

namespace engine {

const Color Color::white{1, 1, 1, 1};
const Color Color::black{0, 0, 0, 1};
const Color Color::clear{0, 0, 0, 0};
const Color Color::red{1, 0, 0, 1};
const Color Color::green{0, 1, 0, 1};
const Color Color::blue{0, 0, 1, 1};
const Color Color::yellow{1, 0.92f, 0.016f, 1};
const Color Color::cyan{0, 1, 1, 1};
const Color Color::magenta{1, 0, 1, 1};
const Color Color::gray{0.5f, 0.5f, 0.5f, 1};

bool (*Color::parseName)(std::string_view name, Color& color) = nullptr;

namespace {

struct NamedColor {
  std::string_view name;
  std::string_view hex;
};
// Matched exactly, in lower case. Some differ from the constants above: "green" reads as #008000,
// while Color::green is what "lime" reads as.
constexpr NamedColor names[] = {
    {"aqua", "#00FFFF"},    {"black", "#000000"},  {"blue", "#0000FF"},      {"brown", "#A52A2A"},
    {"clear", "#00000000"}, {"cyan", "#00FFFF"},   {"fuchsia", "#FF00FF"},   {"gray", "#808080"},
    {"green", "#008000"},   {"grey", "#808080"},   {"lightblue", "#ADD8E6"}, {"lime", "#00FF00"},
    {"magenta", "#FF00FF"}, {"maroon", "#800000"}, {"navy", "#000080"},      {"olive", "#808000"},
    {"orange", "#FFA500"},  {"pink", "#FFC0CB"},   {"purple", "#800080"},    {"red", "#FF0000"},
    {"silver", "#C0C0C0"},  {"teal", "#008080"},   {"white", "#FFFFFF"},     {"yellow", "#FFFF00"},
};

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace

// Text with a '#' changes `color` only once its digits have proved valid.
bool Color::Parse(std::string_view text, Color& color) {
  if (!text.starts_with('#')) {
    for (auto& named : names)
      if (named.name == text) return Parse(named.hex, color);
    return parseName && parseName(text, color);
  }
  text.remove_prefix(1);
  // The last pair is alpha, preset to 15 * 16 + 15 = 255, so the forms with three or six digits
  // come out opaque.
  int digits[8] = {0, 0, 0, 0, 0, 0, 15, 15};
  if (text.size() != 3 && text.size() != 6 && text.size() != 8) return false;
  for (size_t i = 0; i < text.size(); ++i) {
    int digit = HexDigit(text[i]);
    if (digit < 0) return false;
    // A short form doubles each digit: "#3AF" fills the pairs 33, AA and FF.
    if (text.size() == 3)
      digits[2 * i] = digits[2 * i + 1] = digit;
    else
      digits[i] = digit;
  }
  auto part = [&](int i) { return static_cast<float>(digits[2 * i] * 16 + digits[2 * i + 1]) / 255.0f; };
  color = {part(0), part(1), part(2), part(3)};
  return true;
}

std::string Color::Format() const {
  // Clamped first, so that a part above 1 still fits two digits. 0.5 gives 127.5, which rounds to
  // 128 and is written as 80.
  auto byte = [](float part) { return static_cast<int>(std::lround(std::clamp(part, 0.0f, 1.0f) * 255)); };
  return fmt::format("#{:02X}{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b), byte(a));
}

// Alpha is blended too, and a `t` outside 0 to 1 gives the nearer end.
Color Lerp(Color from, Color to, float t) {
  return Color::FromVector(from.AsVector() + (to.AsVector() - from.AsVector()) * std::clamp(t, 0.0f, 1.0f));
}

}  // namespace engine

#pragma once

#include <string>
#include <string_view>

#include <glm/vec4.hpp>

namespace engine {

// Parts from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static const Color white, black, clear, red, green, blue, yellow, cyan, magenta, gray;

  // "#RGB", "#RRGGBB", "#RRGGBBAA", a colour's English name or one of the theme's.
  static bool Parse(std::string_view text, Color& color);
  // Knows further names; the theme sets it.
  static bool (*parseName)(std::string_view name, Color& color);
  // "#RRGGBBAA".
  std::string Format() const;

  Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  glm::vec4 AsVector() const { return {r, g, b, a}; }
  static Color FromVector(glm::vec4 v) { return {v.x, v.y, v.z, v.w}; }
  friend Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
  friend bool operator==(const Color&, const Color&) = default;
};

Color Lerp(Color from, Color to, float t);

}  // namespace engine

/*
 * Renders emoji from the colour font into packed textures, shrunk by a whole factor and with their
 * hue turned. FindEmoji picks the factor and keeps each result by letter, factor and hue.
 */
#include "engine/draw/emoji.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <glm/gtc/quaternion.hpp>

#include "engine/draw/font_files.h"
#include "engine/draw/texture_packer.h"

namespace engine {
namespace {

// Tried once: if the file is missing or can't be used, the null stays and no emoji is found.
FT_Face EmojiFace() {
  static FT_Face face = []() -> FT_Face {
    auto file = FontFiles().find("NotoColorEmoji.ttf");
    FT_Face opened = nullptr;
    if (file == FontFiles().end() || FT_New_Face(FontLibrary(), file->second.c_str(), 0, &opened) != 0)
      return nullptr;
    return FT_Select_Size(opened, 0) == 0 ? opened : nullptr;
  }();
  return face;
}

// The mean of a square of the font's pixels, as red, green, blue and alpha; what lies outside is clear.
glm::vec4 MeanOfSquare(const FT_Bitmap& bitmap, int left, int top, int side) {
  glm::vec4 sum(0);
  for (int y = std::max(top, 0); y < std::min<int>(top + side, bitmap.rows); ++y) {
    for (int x = std::max(left, 0); x < std::min<int>(left + side, bitmap.width); ++x) {
      auto* pixel = bitmap.buffer + y * bitmap.pitch + x * 4;
      sum += glm::vec4(pixel[2], pixel[1], pixel[0], pixel[3]);
    }
  }
  // Divides by the full square, so pixels beyond the picture count as clear and soften its edge.
  return sum / static_cast<float>(side * side);
}

Shared<Sprite> RenderEmoji(char32_t letter, int shrink, int hue) {
  auto* face = EmojiFace();
  if (!face || !FT_Get_Char_Index(face, letter) || FT_Load_Char(face, letter, FT_LOAD_COLOR) != 0)
    return nullptr;
  auto& bitmap = face->glyph->bitmap;
  if (bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return nullptr;

  glm::ivec2 size(bitmap.width, bitmap.rows);
  // Rounded up, so that nothing is cut off. A picture of 136 by 128 shrunk by 4 gives a side of
  // 34, and its corner starts at row -4 to centre it.
  int side = (std::max(size.x, size.y) + shrink - 1) / shrink;
  auto corner = (size - side * shrink) / 2;
  // Turning about the grey axis changes the hue and leaves greys as they are.
  auto turn = glm::angleAxis(glm::radians(static_cast<float>(hue)), glm::normalize(glm::vec3(1)));
  auto [texture, box] = TexturePacker::Add(side, side);
  for (int y = 0; y < side; ++y) {
    auto* row = texture->Row(box.top + y) + box.left;
    for (int x = 0; x < side; ++x) {
      auto mean = MeanOfSquare(bitmap, corner.x + x * shrink, corner.y + y * shrink, shrink);
      // The font's colours are already multiplied by alpha, so none may exceed it after the turn.
      // Adding 0.5 rounds to the nearest.
      glm::u8vec4 color(glm::clamp(turn * glm::vec3(mean), 0.0f, mean.a) + 0.5f, mean.a + 0.5f);
      row[x] = {color.r, color.g, color.b, color.a};
    }
  }
  texture->MarkChanged(box);
  return Sprite::Of(texture, {box.left, texture->Height() - box.bottom}, glm::vec2(side));
}

}  // namespace

const Sprite* FindEmoji(char32_t letter, float pixels, int hue) {
  // The font has one size, about 136 pixels. Drawn at less than half of it, a picture would look ragged.
  int shrink = pixels > 80 ? 1 : pixels > 40 ? 2 : 4;
  static auto& made = *new std::map<std::tuple<char32_t, int, int>, Shared<Sprite>>();
  // A null result is kept too, so a letter that the font lacks is not rendered again.
  auto [found, isNew] = made.try_emplace({letter, shrink, hue});
  if (isNew) found->second = RenderEmoji(letter, shrink, hue);
  return found->second.get();
}

}  // namespace engine

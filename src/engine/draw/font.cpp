/*
 * Reads fonts through FreeType and draws their letters into packed textures when they are first
 * asked for. A FontFace is a chain of files: Locate takes the first that has a letter, Advance
 * measures it unscaled, and Find renders it for a size and outline and keeps the picture.
 * Font::Default builds the regular and bold faces from the theme's names and the system's fonts.
 */
#include "engine/draw/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H

#include "engine/core/log.h"
#include "engine/draw/font_files.h"
#include "engine/draw/texture_packer.h"
#include "engine/draw/theme.h"

namespace engine {
namespace {

// FreeType counts in 64ths of a pixel: 1.5 becomes 96.
FT_F26Dot6 ToFixed(float pixels) { return static_cast<FT_F26Dot6>(std::lround(pixels * 64)); }

struct FreeGlyph {
  void operator()(FT_Glyph glyph) const { FT_Done_Glyph(glyph); }
};

// Replaces the glyph by its outer border and frees the old one. If no stroker can be made, the
// glyph stays as thin as it was.
void Thicken(FT_Glyph& glyph, float pixels) {
  FT_Stroker stroker = nullptr;
  if (FT_Stroker_New(FontLibrary(), &stroker) != 0) return;
  FT_Stroker_Set(stroker, ToFixed(pixels), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
  FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
  FT_Stroker_Done(stroker);
}

}  // namespace

FontFace::FontFace(const std::vector<Source>& files, bool thicken) : _thicken(thicken) {
  for (auto& [file, index] : files) {
    FT_Face face = nullptr;
    if (FT_New_Face(FontLibrary(), file.c_str(), index, &face) == 0)
      _parts.push_back({face, {}});
    else
      LogError("can't read the font {}", file);
  }
  Measure();
}

// FreeType reads from these bytes for as long as the face is open, so the part owns them, and the
// pointer is taken only after they have moved to their final place.
FontFace::FontFace(std::string bytes) {
  auto& part = _parts.emplace_back(nullptr, std::move(bytes));
  auto* data = reinterpret_cast<const FT_Byte*>(part.bytes.data());
  if (FT_New_Memory_Face(FontLibrary(), data, static_cast<FT_Long>(part.bytes.size()), 0, &part.face) != 0)
    _parts.clear();
  Measure();
}

// The faces are closed before the members are destroyed, because a face in memory still needs its
// part's bytes.
FontFace::~FontFace() {
  for (auto& part : _parts) FT_Done_Face(part.face);
}

void FontFace::Measure() {
  if (_parts.empty()) throw std::runtime_error("no such font");
  auto* face = _parts.front().face;
  float units = face->units_per_EM ? face->units_per_EM : 1000;
  // The box of a full-width letter, in whose middle capitals and Asian letters both stand.
  auto* table = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(face, FT_SFNT_OS2));
  _ascent = (table ? table->sTypoAscender : face->ascender) / units;
  // Descenders are negative in the font, so the sign is turned: -120 of 1000 units gives 0.12.
  _descent = -(table ? table->sTypoDescender : face->descender) / units;
}

// Index 0 means that a face lacks the letter. If all lack it, the first face's glyph 0 stands in,
// the font's mark for a missing letter.
std::pair<FT_FaceRec_*, unsigned> FontFace::Locate(char32_t letter) const {
  for (auto& part : _parts)
    if (unsigned index = FT_Get_Char_Index(part.face, letter)) return {part.face, index};
  return {_parts.front().face, 0};
}

float FontFace::Advance(char32_t letter) {
  auto [found, isNew] = _advances.try_emplace(letter);
  if (!isNew) return found->second;
  auto [face, index] = Locate(letter);
  // Stays 0 if the glyph can't be loaded. Unscaled advances are in font units, so 500 of 1000
  // gives 0.5 at any size.
  FT_Fixed advance = 0;
  if (FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) == 0) advance = face->glyph->advance.x;
  return found->second =
             static_cast<float>(advance) / static_cast<float>(std::max<int>(1, face->units_per_EM));
}

const FontFace::Glyph& FontFace::Find(char32_t letter, float size, float outline) {
  // The key holds the letter in the upper 32 bits, the size from bit 12 and the outline below. The
  // limits keep the fields apart: sizes run from 1 to 1023.75, outlines from 0 to 255.75.
  auto sizeKey = static_cast<uint64_t>(std::clamp(std::lround(size * 4), 4L, 4095L));
  auto outlineKey = static_cast<uint64_t>(std::clamp(std::lround(outline * 4), 0L, 1023L));
  auto [found, isNew] = _glyphs.try_emplace(uint64_t{letter} << 32 | sizeKey << 12 | outlineKey);
  // Rendered from the rounded key, not from the arguments, so the picture doesn't depend on who
  // asked first: 12.3 is drawn as 12.25. The reference stays valid while the map grows.
  if (isNew)
    found->second = Render(letter, static_cast<float>(sizeKey) / 4, static_cast<float>(outlineKey) / 4);
  return found->second;
}

FontFace::Glyph FontFace::Render(char32_t letter, float size, float outline) const {
  auto [face, index] = Locate(letter);
  // At 72 dots per inch a point is one pixel.
  FT_Set_Char_Size(face, 0, ToFixed(size), 72, 72);
  // Bitmaps inside the font are refused, since thickening needs outlines.
  if (FT_Load_Glyph(face, index, FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) return {};
  if (_thicken) FT_Outline_Embolden(&face->glyph->outline, ToFixed(size * 0.035f));
  FT_Glyph loaded = nullptr;
  if (FT_Get_Glyph(face->glyph, &loaded) != 0) return {};
  if (outline > 0) Thicken(loaded, outline);
  bool rendered = FT_Glyph_To_Bitmap(&loaded, FT_RENDER_MODE_NORMAL, nullptr, true) == 0;
  // Stroking and rendering replace the pointer and free the old glyph, so ownership is taken only
  // once it has settled, also when rendering failed.
  std::unique_ptr<FT_GlyphRec_, FreeGlyph> glyph(loaded);
  if (!rendered) return {};
  auto* picture = reinterpret_cast<FT_BitmapGlyph>(loaded);
  auto& bitmap = picture->bitmap;
  if (bitmap.width == 0 || bitmap.rows == 0) return {};

  int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
  auto [texture, box] = TexturePacker::Add(width, height);
  for (int y = 0; y < height; ++y) {
    auto* from = bitmap.buffer + y * bitmap.pitch;
    auto* to = texture->Row(box.top + y) + box.left;
    // All four channels get the coverage, which is white already multiplied by its alpha.
    for (int x = 0; x < width; ++x) to[x].fill(from[x]);
  }
  texture->MarkChanged(box);
  // A letter too large for the shared pages has one of its own.
  static auto& pages = *new std::set<std::shared_ptr<Texture>>();
  // Glyphs hold plain pointers to their textures, so this set keeps the pages alive.
  pages.insert(texture);
  return {texture.get(), box, {picture->left, -picture->top}};
}

namespace {

// Keeps the order of the names, the given ones before `more`, and skips files that aren't there.
std::vector<FontFace::Source> FirstOf(std::vector<std::string> names,
                                      std::initializer_list<std::string_view> more) {
  names.insert(names.end(), more.begin(), more.end());
  std::vector<FontFace::Source> sources;
  for (auto& name : names)
    if (auto found = FontFiles().find(name); found != FontFiles().end())
      sources.push_back({found->second, 0});
  return sources;
}

std::shared_ptr<Font> FindDefault() {
  for (auto* names : {&Theme::Current().Fonts, &Theme::Current().BoldFonts})
    for (auto& name : *names)
      if (!FontFiles().contains(name)) LogWarning("Theme.json names the font {}, which isn't there", name);
  auto regular = FirstOf(Theme::Current().Fonts,
                         {"NotoSansCJK-Regular.ttc", "NotoSansCJKjp-Regular.otf", "DejaVuSans.ttf"});
  auto bold = FirstOf(Theme::Current().BoldFonts,
                      {"NotoSansCJK-Bold.ttc", "NotoSansCJKjp-Bold.otf", "DejaVuSans-Bold.ttf"});
  if (regular.empty() && bold.empty())
    throw std::runtime_error("there is no font: install the package fonts-noto-cjk");
  auto font = std::make_shared<Font>();
  font->SetPath("Default");
  // Either weight can stand in for the other: bold files serve as regular, and regular ones are
  // thickened for bold. The check above makes sure that one list has a file.
  font->Regular = std::make_shared<FontFace>(regular.empty() ? bold : regular);
  font->Bold = bold.empty() ? std::make_shared<FontFace>(regular, true) : std::make_shared<FontFace>(bold);
  return font;
}

AssetRef DecodeFont(std::string_view bytes, const std::string&) {
  auto font = std::make_shared<Font>();
  font->Regular = font->Bold = std::make_shared<FontFace>(std::string(bytes));
  return font;
}

[[maybe_unused]] const bool fontRegistered = RegisterAssetDecoder(AssetKind::Font, ".otf", &DecodeFont) &&
                                             RegisterAssetDecoder(AssetKind::Font, ".ttf", &DecodeFont);

}  // namespace

// Built on the first call, so a later change of the theme doesn't alter it. If building throws,
// the next call tries again.
const std::shared_ptr<Font>& Font::Default() {
  static auto& font = *new std::shared_ptr<Font>(FindDefault());
  return font;
}

}  // namespace engine

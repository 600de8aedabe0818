#pragma once

#include <unordered_map>

#include <glm/vec2.hpp>

#include "engine/assets/asset.h"
#include "engine/draw/texture.h"

struct FT_FaceRec_;

namespace engine {

// One weight of a font. Its letters are drawn when first needed, in the size that the screen shows.
class FontFace {
 public:
  // The first of the files is the font itself, the others have what it lacks. A file may hold several faces.
  // Throws std::runtime_error where none can be read.
  struct Source {
    std::string file;
    int index = 0;
  };
  explicit FontFace(const std::vector<Source>& files, bool thicken = false);
  explicit FontFace(std::string bytes);
  ~FontFace();
  FontFace(const FontFace&) = delete;

  // As parts of the letters' size: the way to the next letter, and the line's room above and below its base.
  float Advance(char32_t letter);
  float Ascent() const { return _ascent; }
  float Descent() const { return _descent; }

  struct Glyph {
    const Texture* texture = nullptr;  // null for a blank
    PixelBox box;
    glm::vec2 corner{0};  // of its upper left, in pixels from its place on the base line, y downwards
  };
  // In so many pixels, thickened all round by `outline` pixels; both are rounded to quarters.
  const Glyph& Find(char32_t letter, float size, float outline = 0);

 private:
  struct Part {
    FT_FaceRec_* face;
    std::string bytes;
  };
  void Measure();
  // The part that has the letter, and its number there.
  std::pair<FT_FaceRec_*, unsigned> Locate(char32_t letter) const;
  Glyph Render(char32_t letter, float size, float outline) const;

  std::vector<Part> _parts;
  bool _thicken = false;
  float _ascent = 0, _descent = 0;
  std::unordered_map<char32_t, float> _advances;
  std::unordered_map<uint64_t, Glyph> _glyphs;
};

// Letters of English, Korean and Japanese.
struct Font : Asset {
  static constexpr AssetKind Kind = AssetKind::Font;

  std::shared_ptr<FontFace> Regular, Bold;

  // The one of labels that name none: the files that the theme names, in the application's folder Fonts or
  // the system's. What they lack comes from the system, on Debian from the package fonts-noto-cjk.
  static const std::shared_ptr<Font>& Default();
};

}  // namespace engine

#pragma once

#include <optional>

#include "engine/draw/font.h"
#include "engine/reflect/type.h"

namespace engine {

ENUM(TextAlign, Left, Center, Right);
ENUM(TextVerticalAlign, Top, Middle, Bottom);
ENUM(TextOverflow,
     Overflow,   // runs over the edges
     Ellipsis,   // ends in "…"
     Truncate);  // shows only lines and letters that fit

// A named look for parts of a text: <style=ItemLack>.
struct TextStyle {
  FIELDS((std::optional<engine::Color>, Color), (float, Scale, 1.0f), (bool, Bold))

  // From the theme, or defined by code. Null for an unknown one.
  static const TextStyle* Find(std::string_view name);
  static void Define(std::string name, TextStyle style);
};

// What decides where letters stand.
struct TextForm {
  Font* font = nullptr;  // null for the default
  bool bold = false;
  float size = 36;
  TextAlign align = TextAlign::Center;
  TextVerticalAlign verticalAlign = TextVerticalAlign::Middle;
  bool wrap = true;
  TextOverflow overflow = TextOverflow::Overflow;
  float minSize = 0;  // shrinks down to it until the text fits; 0: never
  float lineSpacing = 1;
  float letterSpacing = 0;
  bool tags = true;
  friend bool operator==(const TextForm&, const TextForm&) = default;
};

// How a letter differs from its place and looks in the text. It is drawn about its own middle.
struct LetterLook {
  glm::vec2 offset{0};
  glm::vec2 x{1, 0}, y{0, 1};  // where its sides point: turned, larger or smaller
  std::optional<engine::Color> color;
};

// A text's letters in their places.
class TextLayout {
 public:
  struct Letter {
    char32_t code = 0;
    FontFace* face = nullptr;
    float size = 0;
    glm::vec2 place{0};  // on the base line, from the upper left corner of the box, y upwards
    Color color;
    bool hasColor = false;  // else the label's
    bool slanted = false;
  };

  // Without a width it is not wrapped; without a height nothing is cut or shrunk.
  void Build(std::string_view text, const TextForm& form, glm::vec2 box);

  const std::vector<Letter>& Letters() const { return _letters; }
  glm::vec2 Size() const { return _size; }

 private:
  struct Line {
    size_t begin = 0, end = 0;  // of its letters; blanks at its end don't count
    float width = 0, height = 0;
    bool brokeWord = false;
  };
  void Read(std::string_view text, const TextForm& form);
  void BreakLines(const TextForm& form, float width, float scale);
  bool Fits(glm::vec2 box) const;
  void Cut(const TextForm& form, glm::vec2 box, float scale);
  void Arrange(const TextForm& form, glm::vec2 box);
  float Advance(const Letter& letter, const TextForm& form) const;

  std::vector<Letter> _letters;
  std::vector<Line> _lines;
  glm::vec2 _size{0};
};

}  // namespace engine

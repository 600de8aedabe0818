#pragma once

#include "engine/draw/font.h"
#include "engine/ui/graphic.h"

namespace engine {

ENUM(TextAlign, Left, Center, Right);
ENUM(TextVerticalAlign, Top, Middle, Bottom);
ENUM(TextOverflow,
     Overflow,   // runs over the edges
     Ellipsis,   // ends in "…"
     Truncate);  // shows only lines and letters that fit

// Text, with tags such as <color=#FF8000>, <#FF8000>, <size=40>, <style=ItemLack>, <b> and their closing
// forms. What is no tag is shown as it stands.
class Label : public Graphic {
  COMPONENT(Label, Graphic)
  SETTINGS((std::string, text), (AssetLink<engine::Font>, font),  // without one, the theme's
           (float, fontSize, 36.0f), (bool, bold), (TextAlign, align, TextAlign::Center),
           (TextVerticalAlign, verticalAlign, TextVerticalAlign::Middle), (bool, wrap, true),
           (TextOverflow, overflow, TextOverflow::Overflow),
           (bool, autoSize),  // shrinks the letters, down to minSize, until the text fits
           (float, minSize, 18.0f), (float, lineSpacing, 1.0f),  // times the font's own
           (float, letterSpacing), (bool, richText, true), (int, maxVisibleCharacters, -1),  // all
           (float, outline),                                                                 // its width
           (Color, outlineColor, 0.0f, 0.0f, 0.0f, 1.0f),
           (glm::vec2, shadow, 0.0f, 0.0f),  // how far it falls
           (Color, shadowColor, 0.0f, 0.0f, 0.0f, 0.5f))
 public:
  Label();
  ~Label() override;

  glm::vec2 PreferredSize() const override;
  // The size that a text would take in this label's looks; without a width it is not wrapped.
  glm::vec2 Measure(std::string_view text, float width = 0) const;
  // Of the text without its tags.
  int CharacterCount() const;
  // Its letters without tags.
  std::string PlainText() const;
  void Draw(Painter& painter) override;

 private:
  struct Layout;
  const Layout& CurrentLayout() const;
  std::unique_ptr<Layout> _layout;
};

}  // namespace engine

#pragma once

#include "engine/draw/text_layout.h"
#include "engine/ui/graphic.h"

namespace engine {

// Text, with tags such as <color=#FF8000>, <#FF8000>, <size=40>, <style=ItemLack>, <b> and their closing
// forms: see ReadTags.
class Label : public Graphic {
  COMPONENT(Label, Graphic)
  SETTINGS((std::string, text), (AssetLink<engine::Font>, font),          // without one, the default
           (float, fontSize, 36.0f), (bool, bold), (std::string, style),  // a named look for the whole text
           (TextAlign, align, TextAlign::Center),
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
  // The size of the text: as wide as it is without line breaks, as high as it is at the present width.
  glm::vec2 PreferredSize() const override;
  // The size that another text would take in this label's looks; without a width it is not wrapped.
  glm::vec2 Measure(std::string_view text, float width = 0) const;
  // Of single letters, for animations; tags don't count.
  std::vector<LetterLook> letterLooks;
  const std::vector<TextLayout::Letter>& Letters() const { return Layout().Letters(); }
  // How many letters it shows in full; tags don't count.
  int CharacterCount() const;
  void Draw(Painter& painter) override;

 private:
  TextForm Form() const;
  // The letters in their places; set anew when a setting or the size has changed.
  const TextLayout& Layout() const;

  struct Current {
    std::string text;
    TextForm form;
    glm::vec2 box{-1};
    TextLayout layout;
  };
  mutable Current _current;
};

}  // namespace engine

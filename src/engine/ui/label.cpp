/*
 * Turns a label's settings into a text layout and draws it. Form gathers the settings, with the
 * named style worked in, and Layout compares them, the text and the box with those of the last
 * build. Settings can therefore change without telling anybody: the next call that needs the
 * letters rebuilds them.
 */
#include "engine/ui/label.h"

#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(Label);

TextForm Label::Form() const {
  auto* named = style.empty() ? nullptr : TextStyle::Find(style);
  return {.font = font.Get(),
          .bold = bold || (named && named->Bold),
          .size = fontSize * (named ? named->Scale : 1),
          .align = align,
          .verticalAlign = verticalAlign,
          .wrap = wrap,
          .overflow = overflow,
          .minSize = autoSize ? minSize : 0,
          .lineSpacing = lineSpacing,
          .letterSpacing = letterSpacing,
          .tags = richText};
}

const TextLayout& Label::Layout() const {
  auto* rectangle = Host().Rectangle().Get();
  auto box = rectangle ? rectangle->Size() : glm::vec2(0);
  auto form = Form();
  if (_current.box != box || _current.form != form || _current.text != text) {
    _current.text = text;
    _current.form = form;
    _current.box = box;
    _current.layout.Build(text, form, box);
  }
  return _current.layout;
}

glm::vec2 Label::Measure(std::string_view other, float width) const {
  auto form = Form();
  // The box below has no height, so shrinking or cutting the text to fit it would spoil the
  // measure.
  form.minSize = 0;
  form.overflow = TextOverflow::Overflow;
  TextLayout layout;
  layout.Build(other, form, {width, 0});
  return layout.Size();
}

glm::vec2 Label::PreferredSize() const {
  auto* rectangle = Host().Rectangle().Get();
  auto whole = Measure(text);
  // A text 300 wide in a rectangle 200 wide gives 300 and the height it has when wrapped at 200.
  if (!wrap || !rectangle || rectangle->Width() <= 0 || whole.x <= rectangle->Width()) return whole;
  return {whole.x, Measure(text, rectangle->Width()).y};
}

int Label::CharacterCount() const { return static_cast<int>(Layout().Letters().size()); }

void Label::Draw(Painter& painter) {
  auto* rectangle = Host().Rectangle().Get();
  if (!rectangle || text.empty() || maxVisibleCharacters == 0) return;
  auto box = rectangle->LocalBox();
  auto* named = style.empty() ? nullptr : TextStyle::Find(style);
  // The style's colour replaces the label's own, but both alphas count: 0.5 and 0.5 give 0.25, so
  // fading the label still works.
  auto own = named && named->Color ? named->Color->WithAlpha(named->Color->a * color.a) : color;
  painter.DrawText(Layout(), {box.min.x, box.max.y},
                   {.color = own,
                    .outline = outline,
                    .outlineColor = outlineColor,
                    .shadow = shadow,
                    .shadowColor = shadowColor,
                    .visible = maxVisibleCharacters,
                    .letters = letterLooks});
}

}  // namespace engine

/*
 * Turns a text into letters with places in a box. Build runs the steps in order: Read makes
 * letters from the text and its tags, BreakLines divides them into lines, again at smaller scales
 * if the text should shrink, Cut drops what runs over, and Arrange sets the places. Lines are
 * index ranges into the letters and hold until Arrange rewrites those. Before that, letters keep
 * their full size and the steps are given the scale.
 */
#include "engine/draw/text_layout.h"

#include "engine/draw/text_tags.h"
#include "engine/draw/theme.h"

namespace engine {
namespace {

constexpr float linePitch = 1.25f;  // a line's height for letters of size 1

Theme::StyleMap& DefinedStyles() {
  static auto& styles = *new Theme::StyleMap();
  return styles;
}

bool IsBlank(char32_t letter) { return letter == U' ' || letter == U'\t' || letter == 0x3000; }

// Chinese and Japanese letters, between which a line may end without a blank. Korean has blanks.
bool StandsAlone(char32_t letter) {
  // 0x3130 to 0x318F is left out, as it holds Korean letters.
  return (letter >= 0x3000 && letter < 0x3130) || (letter >= 0x3190 && letter < 0xA000) ||
         (letter >= 0xF900 && letter < 0xFB00) || (letter >= 0xFF00 && letter < 0xFF66);
}
bool StartsNoLine(char32_t letter) {
  return std::u32string_view(
             U"、。，．・：；？！」』】）〕》〉…ー々〜ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ!),.:;?]}%"
             U"’”")
             .find(letter) != std::u32string_view::npos;
}
bool EndsNoLine(char32_t letter) {
  return std::u32string_view(U"（「『【〔《〈([{‘“").find(letter) != std::u32string_view::npos;
}
// A Japanese word begins with another kind of letter than the last one ended with, and ends in hiragana. Numbers
// stay with what they count.
bool AreOfOneWord(char32_t before, char32_t after) {
  auto isHiragana = [](char32_t letter) { return letter >= 0x3041 && letter < 0x30A0; };
  auto isKatakana = [](char32_t letter) { return letter >= 0x30A0 && letter < 0x3100; };
  auto isKanji = [](char32_t letter) { return letter >= 0x4E00 && letter < 0xA000; };
  // Without this, hiragana after a comma or full stop would be tied to it, and the line couldn't
  // end there.
  if (before == U'、' || before == U'。') return false;
  return isHiragana(after) || (isKanji(before) && isKanji(after)) ||
         (isKatakana(before) && isKatakana(after)) || (before >= U'0' && before <= U'9');
}
bool MayBreakBetween(char32_t before, char32_t after) {
  // Blanks stay with the line before them, where BreakLines leaves them out of the width, so a
  // wrapped line doesn't begin with one.
  if (IsBlank(after) || after == U'%') return false;  // "20 %" stays together
  if (IsBlank(before) || before == U'-') return true;
  return (StandsAlone(before) || StandsAlone(after)) && !StartsNoLine(after) && !EndsNoLine(before) &&
         !AreOfOneWord(before, after);
}

}  // namespace

const TextStyle* TextStyle::Find(std::string_view name) {
  // Styles defined by code hide the theme's of the same name.
  for (const auto* styles : {&std::as_const(DefinedStyles()), &Theme::Current().TextStyles})
    if (auto found = styles->find(name); found != styles->end()) return &found->second;
  return nullptr;
}

void TextStyle::Define(std::string name, TextStyle style) {
  DefinedStyles()[std::move(name)] = std::move(style);
}

void TextLayout::Read(std::string_view text, const TextForm& form) {
  auto* font = form.font ? form.font : Font::Default().get();
  TextLooks looks{.size = form.size, .bold = form.bold};
  auto tagged = form.tags ? ReadTags(text, looks) : ReadPlain(text, looks);
  _letters.clear();
  _letters.reserve(tagged.size());
  for (auto& [code, own] : tagged) {
    if (code == U'\r') continue;
    auto* face = own.bold ? font->Bold.get() : font->Regular.get();
    _letters.push_back({code, face, own.size, {}, own.color, own.hasColor, own.slanted});
  }
}

float TextLayout::Advance(const Letter& letter, const TextForm& form) const {
  return letter.code == U'\n' ? 0 : letter.face->Advance(letter.code) * letter.size + form.letterSpacing;
}

void TextLayout::BreakLines(const TextForm& form, float width, float scale) {
  _lines.clear();
  Line line;
  size_t breakAt = 0;  // the last letter before which the line may end
  float x = 0;
  auto code = [this](size_t at) { return at < _letters.size() ? _letters[at].code : U' '; };
  // "6 s" and "4 m" stay together.
  auto isUnit = [&code](size_t i) {
    auto isLatin = [](char32_t letter) { return (letter | 32) >= U'a' && (letter | 32) <= U'z'; };
    return i > 1 && (code(i) == U's' || code(i) == U'm') && !isLatin(code(i + 1)) && IsBlank(code(i - 1)) &&
           code(i - 2) >= U'0' && code(i - 2) <= U'9';
  };
  auto end = [&](size_t at) {
    line.end = at;
    _lines.push_back(line);
    line = {at, at};
    x = 0;
  };
  for (size_t i = 0; i < _letters.size(); ++i) {
    if (_letters[i].code == U'\n') {
      end(i);
      // The line end itself belongs to no line. A text that closes with one gets an empty last
      // line.
      line.begin = breakAt = i + 1;
      continue;
    }
    if (i > line.begin && MayBreakBetween(code(i - 1), code(i)) && !isUnit(i)) breakAt = i;
    float advance = Advance(_letters[i], form) * scale;
    // Blanks may hang over the edge, and a line takes at least one letter however narrow the box
    // is.
    if (width > 0 && i > line.begin && !IsBlank(_letters[i].code) && x + advance > width + 0.01f) {
      // Without a place to break in this line, the word is split before letter i. Else the letters
      // since breakAt move down and count for the new line: "ab cd" at 10 a letter and width 45
      // breaks at index 3 when the d would reach 50, and x is 10 again for the c.
      line.brokeWord = breakAt <= line.begin;
      size_t at = line.brokeWord ? i : breakAt;
      end(at);
      for (size_t moved = at; moved < i; ++moved) x += Advance(_letters[moved], form) * scale;
    }
    x += advance;
  }
  end(_letters.size());

  _size = {0, 0};
  for (auto& each : _lines) {
    while (each.end > each.begin && IsBlank(_letters[each.end - 1].code)) --each.end;
    float largest = 0;
    for (size_t i = each.begin; i < each.end; ++i) {
      each.width += Advance(_letters[i], form) * scale;
      largest = std::max(largest, _letters[i].size);
    }
    if (each.end > each.begin) each.width -= form.letterSpacing * scale;
    // An empty line is as high as one of the form's own size: 36 * 1.25 = 45 for the default.
    each.height = (largest > 0 ? largest : form.size) * scale * linePitch * form.lineSpacing;
    _size = {std::max(_size.x, each.width), _size.y + each.height};
  }
}

bool TextLayout::Fits(glm::vec2 box) const {
  // A split word counts as not fitting, so Build tries smaller letters before it accepts one.
  for (auto& line : _lines)
    if (line.brokeWord) return false;
  return _size.x <= box.x + 0.5f && _size.y <= box.y + 0.5f;
}

// Takes away what lies outside.
void TextLayout::Cut(const TextForm& form, glm::vec2 box, float scale) {
  size_t kept = 0;
  float height = 0;
  // The first line stays even if it is too high by itself.
  while (kept < _lines.size() && (kept == 0 || height + _lines[kept].height <= box.y + 0.5f))
    height += _lines[kept++].height;
  bool cutsLines = kept < _lines.size();
  _lines.resize(kept);
  _size.y = height;
  bool dots = form.overflow == TextOverflow::Ellipsis;
  for (auto& line : _lines) {
    // The last line kept is also cut when lines below it were dropped, so that it ends in dots
    // though it may not be too wide. The dots copy the looks of its last letter.
    bool isCut = line.width > box.x + 0.5f || (cutsLines && &line == &_lines.back());
    if (!isCut || line.end == line.begin) continue;
    Letter mark = _letters[line.end - 1];
    mark.code = U'…';
    float room = box.x - (dots ? Advance(mark, form) * scale : 0);
    while (line.end > line.begin + 1 && line.width > room) {
      --line.end;
      line.width -= Advance(_letters[line.end], form) * scale;
    }
    if (!dots) continue;
    // The letters behind it are not shown, so one of them can become the dots.
    if (line.end == _letters.size()) _letters.push_back(mark);
    _letters[line.end++] = mark;
    line.width += Advance(mark, form) * scale;
  }
  _size.x = 0;
  for (auto& line : _lines) _size.x = std::max(_size.x, line.width);
}

void TextLayout::Arrange(const TextForm& form, glm::vec2 box) {
  // Lines go down from here, with y upwards: a text 45 high in a box of 100 starts at 0, -27.5 or
  // -55 for top, middle or bottom.
  float top = 0;
  if (form.verticalAlign == TextVerticalAlign::Middle) top = (_size.y - box.y) / 2;
  if (form.verticalAlign == TextVerticalAlign::Bottom) top = _size.y - box.y;
  std::vector<Letter> placed;
  placed.reserve(_letters.size());
  for (auto& line : _lines) {
    float x = 0;
    if (form.align == TextAlign::Center) x = (box.x - line.width) / 2;
    if (form.align == TextAlign::Right) x = box.x - line.width;
    for (size_t i = line.begin; i < line.end; ++i) {
      auto letter = _letters[i];
      auto* face = letter.face;
      // Puts the middle between ascent and descent on the line's middle: with 0.8 and 0.2, the
      // base line is 0.3 of the size below it.
      letter.place = {x, top - line.height / 2 - (face->Ascent() - face->Descent()) / 2 * letter.size};
      x += Advance(letter, form);
      placed.push_back(letter);
    }
    // Blanks and line ends that nobody sees are still counted by texts that appear letter by letter.
    if (&line != &_lines.back())
      for (size_t i = line.end; i < (&line + 1)->begin; ++i) placed.push_back({U' ', _letters[i].face, 0});
    top -= line.height;
  }
  _letters = std::move(placed);
}

void TextLayout::Build(std::string_view text, const TextForm& form, glm::vec2 box) {
  Read(text, form);
  float width = form.wrap ? box.x : 0;
  BreakLines(form, width, 1);
  float scale = 1;
  if (form.minSize > 0 && form.minSize < form.size && box.x > 0 && box.y > 0 && !Fits(box)) {
    // Halves the range between the smallest scale and full size until it is at most 0.02 wide:
    // five tries from 18 of 36. The lower end isn't tested first, so the smallest size is taken
    // even if the text is still too large, and Cut may follow.
    float fitting = form.minSize / form.size, tooLarge = 1;
    while (tooLarge - fitting > 0.02f) {
      float middle = (fitting + tooLarge) / 2;
      BreakLines(form, width, middle);
      (Fits(box) ? fitting : tooLarge) = middle;
    }
    scale = fitting;
    // The last try may have been a scale that was too large, so the lines are made again.
    BreakLines(form, width, scale);
  }
  if (form.overflow != TextOverflow::Overflow && box.x > 0 && box.y > 0 && !Fits(box)) Cut(form, box, scale);
  // Cut applies the scale itself, so letters take it after that. Arrange has no scale parameter
  // and needs both sizes and spacing already scaled.
  for (auto& letter : _letters) letter.size *= scale;
  auto scaled = form;
  scaled.letterSpacing *= scale;
  Arrange(scaled, box);
}

}  // namespace engine

/*
 * Turns UTF-8 text into a list of code points, each with the looks it is to be drawn in. ReadTags
 * works from the front: at a '<' TagAt cuts out what may be a tag, and TagReader either applies it
 * to its stack of open looks or declines it, whereupon it is taken letter by letter like other
 * text. ReadPlain gives one set of looks to the whole text. Both use TakeLetter, which decodes and
 * consumes in one step; ToUtf8 goes the other way for a single code point.
 */
#include "engine/draw/text_tags.h"

#include <charconv>

#include "engine/draw/text_layout.h"

namespace engine {
namespace {

constexpr char32_t unreadable = 0xFFFD;

// What stands between the brackets, if that can be a tag.
std::string_view TagAt(std::string_view text) {
  auto end = text.find('>');
  // At least one character has to stand between the brackets, since tag[0] is read below without
  // another check.
  if (end == text.npos || end < 2 || end > 64) return {};
  auto tag = text.substr(1, end - 1);
  bool letters = std::isalpha(static_cast<unsigned char>(tag[0])) || tag[0] == '/' || tag[0] == '#';
  return letters && tag.find_first_of("<\n") == tag.npos ? tag : std::string_view();
}

// Each entry of the stack holds the complete looks in force after its tag, so closing needs no
// undoing: cutting the stack uncovers the looks from before. The names are views into the text,
// which must outlive the reader.
class TagReader {
 public:
  explicit TagReader(const TextLooks& looks) : _base(looks) {}

  TextLooks Now() const { return _open.empty() ? _base : _open.back().looks; }

  // False where it is no tag but text.
  bool Apply(std::string_view tag) {
    // A closing tag vanishes even if nothing of its name is open.
    if (tag[0] == '/') {
      Close(tag.substr(1));
      return true;
    }
    auto equals = tag.find('=');
    auto name = tag.substr(0, equals);
    auto value = equals == tag.npos ? std::string_view() : tag.substr(equals + 1);
    if (value.size() >= 2 && value.front() == '"' && value.back() == '"')
      value = value.substr(1, value.size() - 2);
    auto looks = Now();
    if (name[0] == '#' || name == "color") {
      // Both spellings are filed as "color", so that </color> ends <#FF8000> too. One that can't
      // be parsed is still put on the stack, else its closing tag would end an outer colour.
      looks.hasColor |= Color::Parse(name[0] == '#' ? name : value, looks.color);
      name = "color";
    } else if (name == "size") {
      looks.size = Size(value, looks.size);
    } else if (name == "style") {
      if (auto* style = TextStyle::Find(value)) {
        looks.size *= style->Scale;
        looks.bold |= style->Bold;
        if (style->Color) looks.color = *style->Color;
        looks.hasColor |= style->Color.has_value();
      }
    } else if (name == "b") {
      looks.bold = true;
    } else if (name == "i") {
      looks.slanted = true;
    } else {
      // With an '=' it is taken for a broken tag and swallowed, without an entry on the stack.
      return equals != tag.npos;
    }
    _open.push_back({name, looks});
    return true;
  }

 private:
  struct Open {
    std::string_view name;
    TextLooks looks;
  };

  // Ends the newest of that name; what was opened inside it ends too.
  void Close(std::string_view name) {
    // After <b><i></b> both entries are gone, and a later </i> finds nothing to end.
    for (size_t i = _open.size(); i-- > 0;)
      if (_open[i].name == name) return _open.resize(i);
  }

  // "40", "80%" of the text's own, "+4" or "-4".
  float Size(std::string_view value, float now) const {
    // Percentages and signed numbers start from _base, not from the enclosing tag: with a base of
    // 50, "80%" gives 40 and "+4" gives 54, even inside <size=20>. The plus is cut off because
    // from_chars accepts only a minus.
    float number = 0;
    auto digits = value.starts_with('+') ? value.substr(1) : value;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc()) return now;
    if (end != digits.data() + digits.size() && *end == '%') return _base.size * number / 100;
    if (value.starts_with('+') || value.starts_with('-')) return std::max(1.0f, _base.size + number);
    return number > 0 ? number : now;
  }

  TextLooks _base;
  std::vector<Open> _open;
};

}  // namespace

RecycledVector<TaggedLetter> ReadTags(std::string_view text, TextLooks looks) {
  RecycledVector<TaggedLetter> letters;
  // Each letter uses up at least one byte, so the list never has to grow.
  letters.reserve(text.size());
  TagReader reader(looks);
  while (!text.empty()) {
    if (text.front() == '<') {
      auto tag = TagAt(text);
      bool lineBreak = tag == "br";
      if (lineBreak) letters.push_back({U'\n', reader.Now()});
      if (lineBreak || (!tag.empty() && reader.Apply(tag))) {
        text.remove_prefix(tag.size() + 2);
        continue;
      }
    }
    letters.push_back({TakeLetter(text), reader.Now()});
  }
  return letters;
}

RecycledVector<TaggedLetter> ReadPlain(std::string_view text, const TextLooks& looks) {
  RecycledVector<TaggedLetter> letters;
  letters.reserve(text.size());
  while (!text.empty()) letters.push_back({TakeLetter(text), looks});
  return letters;
}

char32_t TakeLetter(std::string_view& text) {
  auto first = static_cast<unsigned char>(text.front());
  text.remove_prefix(1);
  // At least one byte is gone by now, even if it is broken, so the loops that call this come to an
  // end.
  if (first < 0x80) return first;
  int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : first >= 0xC0 ? 1 : -1;
  if (more < 0) return unreadable;
  // The longer the sequence, the fewer bits its first byte carries: five, four or three. C3 A9
  // gives 3, then 3 << 6 | 0x29, which is 0xE9.
  char32_t letter = first & (0x3F >> more);
  for (; more > 0; --more) {
    // The byte that breaks a sequence is left in the text, as it may begin the next letter.
    if (text.empty() || (static_cast<unsigned char>(text.front()) & 0xC0) != 0x80) return unreadable;
    letter = letter << 6 | (static_cast<unsigned char>(text.front()) & 0x3F);
    text.remove_prefix(1);
  }
  return letter;
}

std::string ToUtf8(char32_t letter) {
  auto byte = [](char32_t value) { return static_cast<char>(static_cast<unsigned char>(value)); };
  auto tail = [&](int shift) { return byte(0x80 | (letter >> shift & 0x3F)); };
  if (letter < 0x80) return {byte(letter)};
  if (letter < 0x800) return {byte(0xC0 | letter >> 6), tail(0)};
  if (letter < 0x10000) return {byte(0xE0 | letter >> 12), tail(6), tail(0)};
  return {byte(0xF0 | letter >> 18), tail(12), tail(6), tail(0)};
}

}  // namespace engine

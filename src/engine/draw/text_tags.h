#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/color.h"
#include "engine/core/recycled.h"

namespace engine {

// The looks that tags give to a letter.
struct TextLooks {
  float size = 0;
  bool bold = false;
  bool slanted = false;
  bool hasColor = false;
  Color color;
};

struct TaggedLetter {
  char32_t code;
  TextLooks looks;
};

// Takes a text apart: <color=red>, <#FF8000>, <size=40>, <size=80%>, <style=Name>, <b>, <i> and <br>, closed
// by </color> and so on. Unknown styles and broken tags vanish and their text stays; a single word in angle
// brackets, which is no tag, is shown.
RecycledVector<TaggedLetter> ReadTags(std::string_view text, TextLooks looks);
// Without tags.
RecycledVector<TaggedLetter> ReadPlain(std::string_view text, const TextLooks& looks);

// Takes the first letter off a text that is not empty.
char32_t TakeLetter(std::string_view& text);
std::string ToUtf8(char32_t letter);

}  // namespace engine

#pragma once

#include "engine/draw/text_layout.h"

namespace engine {

// The colours, letters and distances of everything that has no art of its own, from the text asset "Theme".
// Its colours can be named wherever a colour is written, its text styles in labels and tags.
struct Theme {
  using ColorMap = std::map<std::string, Color, std::less<>>;
  using StyleMap = std::map<std::string, TextStyle, std::less<>>;
  using WordMap = std::map<std::string, std::string, std::less<>>;
  FIELDS((ColorMap, Colors), (StyleMap, TextStyles),
         (std::vector<std::string>, Fonts),  // files of the default font; each has what those before it lack
         (std::vector<std::string>, BoldFonts),  // the same for bold letters
         (float, Spacing, 16.0f),                // between elements
         (WordMap, Words),                       // of short layouts, each with the words it stands for
         (std::vector<std::string>,
          Optional))  // settings, and whole classes, that a layout may leave unbound

  static const Theme& Current();
};

}  // namespace engine

#pragma once

#include <functional>

#include "engine/ui/label.h"
#include "framework/data/util/date_time.h"

namespace Korvane {

struct Icon;

struct TextExtension {
  // Shows the time left until a moment of the server's clock, until it has come. With a key, that text stands
  // before it; with `textKey`, the time is that text's argument.
  static void SetRemainTimer(Label& text, DateTime remainDateTime, std::string key = {},
                             std::string textKey = {}, std::function<void()> onComplete = {});
};

struct StringExtension {
  // "Atlas_A,Icon_1,Atlas_B,Icon_2" → two pictures. One without its sprite is left out.
  static std::vector<Icon> ToAtlasAndImages(std::string_view text, char separator);
  // The first of them; an empty one where there is none.
  static Icon ToAtlasAndImage(std::string_view text, char separator);
};

}  // namespace Korvane

#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/color.h"

namespace engine {

// A colour that changes from 0 to 1. Files write it as "0 #FFFFFF, 0.5 red, 1 #FF000000".
struct Gradient {
  struct Key {
    float Time = 0;
    engine::Color Color;
  };
  std::vector<Key> Keys;  // in order of time

  // White for one without keys.
  Color At(float time) const;

  static bool Parse(std::string_view text, Gradient& gradient);
  std::string Format() const;
};

}  // namespace engine

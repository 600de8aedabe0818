#pragma once

#include <cstdint>
#include <string_view>

namespace engine {

struct PictureSize {
  int64_t width = 0, height = 0;  // pixels

  // As the head of a PNG, JPEG or WebP file tells it, before anything is unpacked. Throws std::runtime_error, which
  // says why, for one that the game can't show.
  static PictureSize Of(std::string_view bytes);
};

}  // namespace engine

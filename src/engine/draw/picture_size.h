#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

struct PictureSize {
  int64_t width = 0, height = 0;  // pixels

  // As the head of a PNG, JPEG or WebP file tells it, before anything is unpacked. Nothing for other bytes.
  static std::optional<PictureSize> Of(std::string_view bytes);
};

}  // namespace engine

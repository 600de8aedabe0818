#pragma once

#include <glm/vec2.hpp>

#include "engine/assets/asset.h"
#include "engine/reflect/type.h"

namespace Korvane {

struct IconMeta {
  FIELDS((std::string, Name), (int, ID), (glm::vec2, localPos, 0.0f), (glm::vec2, localScale, 1.0f))
};

struct IconMetaList {
  FIELDS((std::string, Name), (std::vector<IconMeta>, IconImage))
};

// The designers' offsets and scales of icons, in named groups. Its file is NAME.icons.json.
struct IconImageMeta : Asset {
  static constexpr AssetKind Kind = AssetKind::Settings;
  FIELDS((std::vector<IconMetaList>, IconImageList))
};

}  // namespace Korvane

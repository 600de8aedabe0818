#pragma once

#include "engine/assets/asset.h"

namespace engine {

class FontFace;

// Letters of English, Korean and Japanese. The built-in ones are named "Regular" and "Bold".
struct Font : Asset {
  static constexpr AssetKind Kind = AssetKind::Font;
  std::shared_ptr<FontFace> Face;
};

}  // namespace engine

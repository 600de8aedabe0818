#pragma once

#include <cstdint>

namespace engine {

// Of all textures that there are.
int64_t TextureBytesInUse();

}  // namespace engine

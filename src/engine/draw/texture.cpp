#include "engine/draw/texture.h"

namespace engine {

struct Texture::Upload {};

Texture::Texture(int width, int height, std::vector<uint8_t> pixels)
    : _width(width), _height(height), _pixels(std::move(pixels)) {
  _pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height) * 4);
}
Texture::~Texture() = default;

}  // namespace engine

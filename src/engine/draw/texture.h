#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/core/color.h"

namespace engine {

// A picture in memory, or one that a camera draws into. Colours are stored multiplied by their alpha.
struct Texture : Asset {
  static constexpr AssetKind Kind = AssetKind::Texture;

  Texture(int width, int height) : Texture(width, height, std::vector<uint8_t>()) {}
  // Rows from the top, four bytes a pixel: red, green, blue, alpha. Without any, all is clear.
  Texture(int width, int height, std::vector<uint8_t> pixels);
  ~Texture() override;

  // Of a PNG, JPEG or WebP file's content; throws std::runtime_error where it is none.
  static std::shared_ptr<Texture> Decode(std::string_view bytes);
  std::string EncodePng() const;

  int Width() const { return _width; }
  int Height() const { return _height; }
  // From the top left.
  Color At(int x, int y) const;
  const std::vector<uint8_t>& Pixels() const { return _pixels; }
  // Replaces a part; rows follow each other without gaps.
  void Write(int x, int y, int width, int height, const uint8_t* pixels);

 private:
  friend class Renderer;
  friend class SoftRenderer;
  friend class SdlRenderer;
  struct Upload;  // its copy on the graphics chip

  int _width, _height;
  std::vector<uint8_t> _pixels;
  std::unique_ptr<Upload> _upload;
};

}  // namespace engine

/*
 * Refreshes or detaches a material's textures, writes a text asset's bytes to disk, makes sprites
 * from textures and scales pictures. Both material functions rely on TexturesOf, which collects
 * the textures that are set into a map of its own. Resize blends four source pixels for each new
 * one through BlendedPixel, and both count rows from below.
 */
#include "core/util/asset_extension.h"

#include "engine/io/files.h"
#include "framework/data/config/config.h"

namespace Korvane {
namespace {

std::map<std::string, std::shared_ptr<Texture>> TexturesOf(const Material* material) {
  std::map<std::string, std::shared_ptr<Texture>> textures;
  if (!material) return textures;
  for (auto& [name, value] : material->All())
    if (auto* texture = std::get_if<std::shared_ptr<Texture>>(&value); texture && *texture)
      textures[name] = *texture;
  return textures;
}

// Counted from the lower left; beyond the edge it repeats.
glm::vec4 PixelFromBelow(const Texture& texture, int x, int y) {
  // Rows are stored from the top: at height 4, y 0 reads row 3, and y 4 is held at row 0.
  auto pixel = texture.Row(std::max(texture.Height() - 1 - y, 0))[std::min(x, texture.Width() - 1)];
  return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

Texture::Pixel BlendedPixel(const Texture& texture, glm::vec2 place) {
  glm::ivec2 cell = place;
  auto share = place - glm::vec2(cell);
  auto inRow = [&](int y) {
    return glm::mix(PixelFromBelow(texture, cell.x, y), PixelFromBelow(texture, cell.x + 1, y), share.x);
  };
  glm::vec<4, uint8_t> color = glm::round(glm::mix(inRow(cell.y), inRow(cell.y + 1), share.y));
  return {color.x, color.y, color.z, color.w};
}

}  // namespace

void MaterialExtension::ReloadTextures(Material* material) {
  for (auto& [name, texture] : TexturesOf(material)) texture->MarkChanged(texture->Bounds());
}

void MaterialExtension::UnloadTextures(Material* material) {
  // The loop walks a separate map, so taking entries out of the material doesn't disturb it.
  for (auto& [name, texture] : TexturesOf(material)) {
    texture->ChipCopy = nullptr;
    texture->MarkChanged(texture->Bounds());  // for others that still show it
    material->Put(name, std::nullopt);
  }
}

std::string TextAssetExtension::ConvertExtension(const TextAsset& textAsset,
                                                 const std::string& fileNameWithExtension) {
  if (!Files::IsInnerPath(fileNameWithExtension))
    throw FileError("not the name of a file: " + fileNameWithExtension);
  auto path = Config::Instance()->AssetBundlesFullPath() + fileNameWithExtension;
  Files::Write(path, textAsset.Bytes);
  return path;
}

Shared<Sprite> Texture2DExtension::ToSprite(std::shared_ptr<Texture> self, std::optional<glm::vec4> rect,
                                            glm::vec4 border) {
  glm::vec4 whole(0, 0, self->Width(), self->Height());
  // A part that reaches past the texture's width or height is dropped for the whole: at width 100,
  // x 80 with a width of 30 ends at 110.
  auto part = rect && rect->x + rect->z <= whole.z && rect->y + rect->w <= whole.w ? *rect : whole;
  return Sprite::Of(std::move(self), {part.x, part.y}, {part.z, part.w}, border);
}

std::shared_ptr<Texture> Texture2DExtension::Resize(const Texture& tex, float rate) {
  glm::vec2 old(tex.Width(), tex.Height());
  glm::ivec2 size = old * rate;
  auto resized = std::make_shared<Texture>(size.x, size.y);
  // The size above loses its fraction: a width of 5 at rate 0.5 becomes 2. The step is then 4 / 2
  // = 2, so columns 0 and 2 are sampled.
  auto step = (old - 1.0f) / glm::vec2(resized->Width(), resized->Height());
  for (int y = 0; y < resized->Height(); ++y)
    for (int x = 0; x < resized->Width(); ++x)
      resized->Row(resized->Height() - 1 - y)[x] = BlendedPixel(tex, glm::vec2(x, y) * step);
  return resized;
}

}  // namespace Korvane

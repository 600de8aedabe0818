#include "engine/draw/sprite.h"

#include "engine/reflect/json.h"

namespace engine {
namespace {

// A sprite's file, or its entry in an atlas. Without a size it is the whole texture.
struct SpriteFile {
  FIELDS((std::string, Texture), (glm::vec2, Corner, 0.0f), (glm::vec2, Size, 0.0f),
         (glm::vec4, Border, 0.0f))

  // Null where it lies outside its texture.
  Shared<Sprite> Make(const std::string& path, const std::string& defaultTexture) const {
    // An entry in an atlas falls back on the atlas's texture, a sprite file on its own path.
    auto& file = Texture.empty() ? defaultTexture : Texture;
    auto texture = LoadAsset<engine::Texture>(file);
    // A missing texture ends the decoding of the whole file, whereas an entry out of bounds is
    // logged and left out alone.
    if (!texture) throw FormatError("no texture " + file);
    glm::vec2 whole{texture->Width(), texture->Height()};
    auto end = Corner + Size;
    if (std::min(Corner.x, Corner.y) < 0 || end.x > whole.x || end.y > whole.y) {
      LogError("{} lies outside {}, which has {} × {} pixels", path, file, whole.x, whole.y);
      return nullptr;
    }
    // Only a size of zero both ways means the whole texture; the corner is then not used.
    auto sprite = Size == glm::vec2(0) ? Sprite::Of(texture, {0, 0}, whole, Border)
                                       : Sprite::Of(texture, Corner, Size, Border);
    sprite->SetPath(path);
    return sprite;
  }
};

using SpriteFiles = std::map<std::string, SpriteFile>;
struct AtlasFile {
  FIELDS((std::string, Texture), (SpriteFiles, Sprites), (bool, StandsIn))
};

AssetRef DecodeAtlas(std::string_view bytes, const std::string& path) {
  auto file = FromJson<AtlasFile>(bytes);
  auto atlas = std::make_shared<Atlas>();
  atlas->StandsIn = file.StandsIn;
  for (auto& [name, entry] : file.Sprites)
    if (auto sprite = entry.Make(path + "/" + name, file.Texture)) atlas->Sprites[name] = sprite;
  return atlas;
}

// The chain goes on only while each registration returns true.
[[maybe_unused]] const bool spriteRegistered =
    RegisterAssetDecoder(AssetKind::Atlas, ".atlas.json", &DecodeAtlas) &&
    RegisterAssetDecoder(AssetKind::Sprite, ".sprite.json",
                         [](std::string_view bytes, const std::string& path) {
                           auto sprite = FromJson<SpriteFile>(bytes).Make(path, path);
                           // Done here for a sprite of its own; for one in an atlas it waits until
                           // Find is asked for it.
                           if (sprite) sprite->Texture->Expect();
                           return sprite;
                         }) &&
    RegisterAssetMaker(AssetKind::Sprite, AssetKind::Texture, [](const AssetRef& asset) {
      auto texture = std::static_pointer_cast<Texture>(asset);
      texture->Expect();
      return Sprite::Of(std::move(texture));
    });

}  // namespace

Shared<Sprite> Sprite::Of(std::shared_ptr<engine::Texture> texture) {
  // Read first, since the pointer is moved away in the next line.
  glm::vec2 size{texture->Width(), texture->Height()};
  return Of(std::move(texture), {0, 0}, size);
}

Shared<Sprite> Sprite::Of(std::shared_ptr<engine::Texture> texture, glm::vec2 corner, glm::vec2 size,
                          glm::vec4 border) {
  auto sprite = std::make_shared<Sprite>();
  sprite->Texture = std::move(texture);
  sprite->Corner = corner;
  sprite->Size = size;
  sprite->Border = border;
  return sprite;
}

Shared<Sprite> Sprite::StandIn(const std::string& path) {
  auto sprite = std::make_shared<Sprite>();
  sprite->SetPath(path);
  // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole path is taken.
  sprite->Missing = path.substr(path.rfind('/') + 1);
  sprite->Size = glm::vec2(128);
  return sprite;
}

Shared<Sprite> Atlas::Find(std::string_view name) {
  if (auto found = Sprites.find(name); found != Sprites.end()) {
    if (found->second->Texture) found->second->Texture->Expect();
    return found->second;
  }
  if (!StandsIn || name.empty()) return nullptr;
  // Kept in the atlas, so the same name gives the same object next time.
  return Sprites[std::string(name)] = Sprite::StandIn(Path() + "/" + std::string(name));
}

}  // namespace engine

#pragma once

#include <concepts>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/shared.h"
#include "engine/reflect/enums.h"
#include "engine/reflect/type.h"

namespace engine {

ENUM(AssetKind, Template, Scene, Sprite, Atlas, Texture, Text, Font, Material, Sound, Mixer, Clip,
     AnimatorGraph, Timeline, Tree, Tile, Settings);

// Something loaded by its path and shared by everyone who uses it; it goes when the last of them does. Each
// class names its kind:
//
//   struct Texture : Asset {
//     static constexpr AssetKind Kind = AssetKind::Texture;
//   };
class Asset {
 public:
  virtual ~Asset() = default;

  // Without extension, such as "Prefabs/UI/Popup/PopupSystem".
  const std::string& Path() const { return _path; }
  std::string_view Name() const { return std::string_view(_path).substr(_path.rfind('/') + 1); }
  void SetPath(std::string path) { _path = std::move(path); }

 private:
  std::string _path;
};

using AssetRef = std::shared_ptr<Asset>;

template <class T>
concept AssetClass = std::derived_from<T, Asset> && requires {
  { T::Kind } -> std::convertible_to<AssetKind>;
};

// Text, or any bytes.
struct TextAsset : Asset {
  static constexpr AssetKind Kind = AssetKind::Text;
  std::string Bytes;
};

// The record that a text holds as JSON. Throws FormatError; a word that nothing takes is logged.
void ReadRecord(const TextAsset& text, const Type& type, void* target);
template <class T>
T RecordIn(const TextAsset& text) {
  T record{};
  ReadRecord(text, TypeOf<T>(), &record);
  return record;
}

// Makes an asset of a file's bytes. What it throws is logged, and the asset counts as missing. It may load
// what the asset refers to with LoadAsset.
using AssetDecoder = std::function<AssetRef(std::string bytes, const std::string& path)>;

// Files of this extension hold assets of this kind. An extension begins with its dot and may have several
// parts (".scene.json"); a kind may have several, looked for in order of registration.
//
//   static const bool registered = RegisterAssetDecoder(AssetKind::Texture, ".png", &DecodeTexture);
bool RegisterAssetDecoder(AssetKind kind, std::string extension, AssetDecoder decoder);

// Where there is no file of this kind, an asset of another kind with the same path is made into one.
bool RegisterAssetMaker(AssetKind kind, AssetKind from, std::function<AssetRef(const AssetRef&)> make);

// The asset in a file with one of its kind's extensions; null where it can't be read.
AssetRef DecodeAsset(AssetKind kind, std::string_view bytes, const std::string& file);

// "Scenes/ScLobby.scene.json" → "Scenes/ScLobby".
std::string AssetPathOf(std::string_view file);
bool IsFileOf(AssetKind kind, std::string_view file);

// Somewhere assets come from.
class AssetSource {
 public:
  virtual ~AssetSource() = default;
  // Null for a miss.
  virtual AssetRef Load(const std::string& path, AssetKind kind) = 0;

  template <AssetClass T>
  Shared<T> Load(const std::string& path) {
    return std::dynamic_pointer_cast<T>(Load(path, T::Kind));
  }
};

// One that holds files. An asset still in use is not loaded again.
class FileAssetSource : public AssetSource {
 public:
  using AssetSource::Load;
  AssetRef Load(const std::string& path, AssetKind kind) override;

 protected:
  // Nothing where there is no such file.
  virtual std::optional<std::string> Read(const std::string& file) = 0;

 private:
  std::map<std::pair<AssetKind, std::string>, std::weak_ptr<Asset>> _loaded;
};

// The files below a folder.
class FolderAssetSource final : public FileAssetSource {
 public:
  explicit FolderAssetSource(std::string folder) : _folder(std::move(folder)) {}

 protected:
  std::optional<std::string> Read(const std::string& file) override;

 private:
  std::string _folder;
};

// The assets shipped inside the application.
AssetSource& BuiltinAssets();

// Asks the built-in assets, then the added sources in their order. Null for a miss. Only finds what is there
// already: game code that may have to download something first goes through its asset loader.
AssetRef LoadAsset(const std::string& path, AssetKind kind);
template <AssetClass T>
Shared<T> LoadAsset(const std::string& path) {
  return std::dynamic_pointer_cast<T>(LoadAsset(path, T::Kind));
}
void AddAssetSource(std::shared_ptr<AssetSource> source);
void RemoveAssetSource(const AssetSource& source);

}  // namespace engine

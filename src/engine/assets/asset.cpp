#include "engine/assets/asset.h"

#include "engine/core/log.h"
#include "engine/io/files.h"

namespace engine {
namespace {

struct Decoder {
  std::string extension;
  AssetDecoder decode;
};
using Decoders = std::array<std::vector<Decoder>, static_cast<size_t>(AssetKind::Settings) + 1>;

std::vector<Decoder>& DecodersOf(AssetKind kind) {
  static Decoders decoders;
  return decoders[static_cast<size_t>(kind)];
}

std::vector<std::shared_ptr<AssetSource>>& AddedSources() {
  static std::vector<std::shared_ptr<AssetSource>> sources;
  return sources;
}

AssetRef Decode(const Decoder& decoder, std::string_view bytes, const std::string& path) {
  try {
    auto asset = decoder.decode(bytes, path);
    if (asset) asset->SetPath(path);
    return asset;
  } catch (const std::exception& error) {
    LogError("can't read {}{}: {}", path, decoder.extension, error.what());
    return nullptr;
  }
}

AssetRef DecodeText(std::string_view bytes, const std::string&) {
  auto text = std::make_shared<TextAsset>();
  text->Bytes = bytes;
  return text;
}

[[maybe_unused]] const bool registered = [] {
  for (auto* extension : {".json", ".txt", ".msgpack", ".bytes", ".csv"})
    RegisterAssetDecoder(AssetKind::Text, extension, &DecodeText);
  return true;
}();

}  // namespace

bool RegisterAssetDecoder(AssetKind kind, std::string extension, AssetDecoder decoder) {
  DecodersOf(kind).push_back({std::move(extension), std::move(decoder)});
  return true;
}

AssetRef FileAssetSource::Load(const std::string& path, AssetKind kind) {
  auto key = std::pair(kind, path);
  if (auto found = _loaded.find(key); found != _loaded.end())
    if (auto asset = found->second.lock()) return asset;
  for (auto& decoder : DecodersOf(kind)) {
    auto bytes = Read(path + decoder.extension);
    if (!bytes) continue;
    auto asset = Decode(decoder, *bytes, path);
    if (asset) _loaded[key] = asset;
    return asset;
  }
  return nullptr;
}

std::optional<std::string> FolderAssetSource::Read(const std::string& file) {
  return Files::IsInnerPath(file) ? Files::Read(_folder + "/" + file) : std::nullopt;
}

AssetSource& BuiltinAssets() {
  static std::string folder;
  static std::unique_ptr<FolderAssetSource> source;
  if (auto now = Files::ShippedFolder() + "/Resources"; !source || now != folder) {
    folder = now;
    source = std::make_unique<FolderAssetSource>(folder);
  }
  return *source;
}

AssetRef LoadAsset(const std::string& path, AssetKind kind) {
  if (auto asset = BuiltinAssets().Load(path, kind)) return asset;
  // A decoder may open further sources meanwhile.
  auto sources = AddedSources();
  for (auto& source : sources)
    if (auto asset = source->Load(path, kind)) return asset;
  return nullptr;
}

void AddAssetSource(std::shared_ptr<AssetSource> source) { AddedSources().push_back(std::move(source)); }
void RemoveAssetSource(const AssetSource& source) {
  std::erase_if(AddedSources(), [&](auto& added) { return added.get() == &source; });
}

}  // namespace engine

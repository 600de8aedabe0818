/*
 * Finds assets by path and kind and turns their bytes into objects with the decoders registered
 * for file extensions. LoadAsset asks the built-in folder first, then the added sources in their
 * order. A file source answers with what is still in use, else decodes the first file it can read,
 * else lets a maker derive the asset from another kind at the same path. Decoders, makers and
 * sources sit in function-local statics, so that other files can register theirs during static
 * initialisation, whatever its order.
 */
#include "engine/assets/asset.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace engine {
namespace {

struct Decoder {
  std::string extension;
  AssetDecoder decode;
};
using Decoders = std::array<std::vector<Decoder>, static_cast<size_t>(AssetKind::Settings) + 1>;

Decoders& AllDecoders() {
  static Decoders decoders;
  return decoders;
}
// The array reaches up to Settings, so a kind with a higher value would index past its end.
std::vector<Decoder>& DecodersOf(AssetKind kind) { return AllDecoders()[static_cast<size_t>(kind)]; }

std::vector<std::shared_ptr<AssetSource>>& AddedSources() {
  static std::vector<std::shared_ptr<AssetSource>> sources;
  return sources;
}

struct Maker {
  AssetKind from;
  std::function<AssetRef(const AssetRef&)> make;
};
std::map<AssetKind, Maker>& Makers() {
  static std::map<AssetKind, Maker> makers;
  return makers;
}

// The path comes without its extension. A decoder that throws a standard exception is logged and
// gives null, so callers need to handle only that.
AssetRef Decode(const Decoder& decoder, std::string bytes, const std::string& path) {
  UnknownWords mistakes([&](auto& word) { LogError("{}{}: {}", path, decoder.extension, word); });
  try {
    auto asset = decoder.decode(std::move(bytes), path);
    if (asset) asset->SetPath(path);
    return asset;
  } catch (const std::exception& error) {
    LogError("can't read {}{}: {}", path, decoder.extension, error.what());
    return nullptr;
  }
}

AssetRef DecodeText(std::string bytes, const std::string&) {
  auto text = std::make_shared<TextAsset>();
  text->Bytes = std::move(bytes);
  return text;
}

// The value itself is of no interest; initialising it registers the text decoders before they are
// needed.
[[maybe_unused]] const bool assetRegistered = [] {
  for (auto* extension : {".json", ".txt", ".msgpack", ".bytes", ".csv", ".mp4"})
    RegisterAssetDecoder(AssetKind::Text, extension, &DecodeText);
  return true;
}();

}  // namespace

void ReadRecord(const TextAsset& text, const Type& type, void* target) {
  UnknownWords mistakes([&](auto& word) { LogError("{}: {}", text.Path(), word); });
  ReadJson(text.Bytes, type, target);
}

bool RegisterAssetDecoder(AssetKind kind, std::string extension, AssetDecoder decoder) {
  DecodersOf(kind).push_back({std::move(extension), std::move(decoder)});
  return true;
}

bool RegisterAssetMaker(AssetKind kind, AssetKind from, std::function<AssetRef(const AssetRef&)> make) {
  // The first maker of a kind stays; a second one is refused with false.
  return Makers().try_emplace(kind, from, std::move(make)).second;
}

std::string AssetPathOf(std::string_view file) {
  // Of ".json" and ".scene.json", the longer one counts.
  size_t length = 0;
  for (auto& decoders : AllDecoders())
    for (auto& decoder : decoders)
      if (file.ends_with(decoder.extension)) length = std::max(length, decoder.extension.size());
  // With ".scene.json" registered, "ui/menu.scene.json" becomes "ui/menu". An unknown extension is
  // cut at the last dot, and a name without a dot stays whole.
  return std::string(file.substr(0, length > 0 ? file.size() - length : file.rfind('.')));
}

AssetRef DecodeAsset(AssetKind kind, std::string_view bytes, const std::string& file) {
  for (auto& decoder : DecodersOf(kind))
    if (file.ends_with(decoder.extension))
      return Decode(decoder, std::string(bytes), file.substr(0, file.size() - decoder.extension.size()));
  return nullptr;
}

bool IsFileOf(AssetKind kind, std::string_view file) {
  return std::ranges::any_of(DecodersOf(kind),
                             [&](auto& decoder) { return file.ends_with(decoder.extension); });
}

AssetRef FileAssetSource::Load(const std::string& path, AssetKind kind) {
  auto key = std::pair(kind, path);
  if (auto found = _loaded.find(key); found != _loaded.end())
    if (auto asset = found->second.lock()) return asset;
  static std::set<std::tuple<FileAssetSource*, AssetKind, std::string>> opening;
  auto own = std::tuple(this, kind, path);
  // A decoder may load further assets. One that comes back to the asset being decoded gets null
  // here instead of recursing without end. The set is shared by all sources, hence the source in
  // its key.
  if (opening.contains(own)) {
    LogError("{} contains itself", path);
    return nullptr;
  }
  for (auto& decoder : DecodersOf(kind)) {
    auto bytes = Read(path + decoder.extension);
    if (!bytes) continue;
    opening.insert(own);
    auto asset = Decode(decoder, std::move(*bytes), path);
    opening.erase(own);
    if (asset) _loaded[key] = asset;
    // Also returns when decoding failed: once a file is found, neither further extensions nor a
    // maker are tried.
    return asset;
  }
  auto maker = Makers().find(kind);
  // The original goes through Load as well, so it is cached and may itself come from a maker.
  auto original = maker == Makers().end() ? nullptr : Load(path, maker->second.from);
  if (!original) return nullptr;
  auto asset = maker->second.make(original);
  asset->SetPath(path);
  _loaded[key] = asset;
  return asset;
}

std::optional<std::string> FolderAssetSource::Read(const std::string& file) {
  // A refused path looks like a missing file, so Load goes on to the next extension.
  return Files::IsInnerPath(file) ? Files::Read(_folder + "/" + file) : std::nullopt;
}

AssetSource& BuiltinAssets() {
  static std::map<std::string, FolderAssetSource> sources;
  auto folder = Files::ShippedFolder() + "/Resources";
  // One source for each folder, made on first use. References into a map stay valid when others
  // are added.
  return sources.try_emplace(folder, folder).first->second;
}

AssetRef LoadAsset(const std::string& path, AssetKind kind) {
  if (auto asset = BuiltinAssets().Load(path, kind)) return asset;
  // A decoder may open further sources meanwhile.
  auto sources = AddedSources();
  // The copy also keeps a source alive if it is removed while it loads.
  for (auto& source : sources)
    if (auto asset = source->Load(path, kind)) return asset;
  return nullptr;
}

void AddAssetSource(std::shared_ptr<AssetSource> source) { AddedSources().push_back(std::move(source)); }
void RemoveAssetSource(const AssetSource& source) {
  // Compares addresses, so the very object that was added has to be passed.
  std::erase_if(AddedSources(), [&](auto& added) { return added.get() == &source; });
}

}  // namespace engine

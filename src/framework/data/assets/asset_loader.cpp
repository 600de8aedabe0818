/*
 * Turns a path and a kind into an asset through interchangeable loaders that answer null for a
 * miss, so that a list of them can be tried in order. The file loader joins a base path to the
 * name, gets the bytes through Fetch from disk or the web, and makes a text or a texture of them.
 * LoadBytesAsync rests on the virtual LoadAsync and so works with whichever loader it is called
 * on.
 */
#include "framework/data/assets/asset_loader.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/http.h"

namespace Tarsel {
namespace {

constexpr std::string_view FileScheme = "file://";

// "UI/Icon.png" → "UI/Icon", and "A.png/B.png" → "A/B".
std::string WithoutExtension(const std::string& path) {
  auto dot = path.rfind('.');
  // A dot in a folder name, as in "v1.2/Icon", starts no extension: a slash follows it, and the
  // path stays whole.
  if (dot == path.npos || dot + 1 == path.size() || path.find('/', dot) != path.npos) return path;
  return ReplaceAll(path, path.substr(dot), "");
}

Task<std::optional<std::string>> Fetch(std::string address) {
  if (address.starts_with(FileScheme)) co_return Files::Read(address.substr(FileScheme.size()));
  if (address.find("://") == address.npos) co_return Files::Read(address);
  try {
    auto reply = co_await SendHttp({.url = address});
    if (reply.Good()) co_return std::move(reply.body);
  } catch (const BadAddress&) {
    LogError("error : {}", address);
  }
  co_return std::nullopt;
}

}  // namespace

Task<std::optional<std::string>> IAssetLoader::LoadBytesAsync(std::string path) {
  auto text = co_await LoadAsync<TextAsset>(std::move(path));
  if (!text) co_return std::nullopt;
  co_return text->Bytes;
}

Task<AssetRef> ResourcesAssetLoader::LoadAsync(std::string path, AssetKind kind) {
  co_return _source.Load(WithoutExtension(path), kind);
}

Task<AssetRef> FileAssetLoader::LoadAsync(std::string path, AssetKind kind) {
  if (kind != AssetKind::Text && kind != AssetKind::Texture) co_return nullptr;
  // The base path is put in front without a separator, so it has to bring its own.
  auto address = path.starts_with(Files::ShippedFolder()) ? path : _basePath + path;
  LogTrace("file load : {}", address);
  auto bytes = co_await Fetch(address);
  if (!bytes) co_return nullptr;
  if (kind == AssetKind::Texture) co_return DecodeAsset(kind, *bytes, path);
  auto text = std::make_shared<TextAsset>();
  text->Bytes = std::move(*bytes);
  text->SetPath(path);
  co_return text;
}

StreamingAssetsAssetLoader::StreamingAssetsAssetLoader() : FileAssetLoader(Files::ShippedFolder() + "/") {}

Task<AssetRef> MultiAssetLoader::LoadAsync(std::string path, AssetKind kind) {
  // The list's order is the precedence; an exception from one loader ends the search.
  for (auto& loader : _loaderList)
    if (auto asset = co_await loader->LoadAsync(path, kind)) co_return asset;
  co_return nullptr;
}

}  // namespace Tarsel

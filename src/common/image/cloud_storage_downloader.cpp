/*
 * Fetches pictures into the persistent folder and makes sprites of them. The file on disk spares a
 * second download, and a texture still in memory spares a second decoding. A failed download gives
 * an empty path, and from that a null sprite.
 */
#include "common/image/cloud_storage_downloader.h"

#include "engine/core/background.h"
#include "engine/core/log.h"
#include "engine/core/recently_used.h"
#include "engine/io/files.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/config/config.h"

namespace Korvane {
namespace {

std::string ReadPictureFile(const std::string& path) {
  auto bytes = Files::Read(path);
  if (!bytes) throw FileError("no file " + path);
  return std::move(*bytes);
}

// Beside the frames. Without a window it always takes the same number of them, so that runs repeat.
Task<std::shared_ptr<Texture>> DecodePictureAsync(std::string path) {
  constexpr int decodingFrames = 3;
  static auto& known = *new std::map<std::string, std::weak_ptr<Texture>>();
  // The map holds weak pointers, so it keeps no texture alive; a dead entry is decoded again and
  // replaced.
  if (auto texture = known[path].lock()) co_return texture;
  // The file is read at once by the caller, and just the decoding runs in the background.
  auto decoding = Background::Do([bytes = ReadPictureFile(path)] { return Texture::Decode(bytes); });
  co_await Frames(decodingFrames);
  co_await While([&] {
    // If the flag is off, the loop ends at once and get() blocks until the decoding is done.
    return Texture::comeBesideFrames &&
           decoding.wait_for(std::chrono::seconds(0)) == std::future_status::timeout;
  });
  auto texture = decoding.get();
  Texture::Kept().Use(texture, texture->Pixels().size() * sizeof(Texture::Pixel));
  known[path] = texture;
  co_return texture;
}

}  // namespace

Task<std::string> CloudStorageDownloader::DownloadTextureSpriteAsync(std::string folderPath,
                                                                     std::string fileName) {
  // "hero.v2.jpg" becomes "hero.v2.png"; a name without a dot just gets the ending.
  auto name = folderPath + "/" + fileName.substr(0, fileName.rfind('.')) + ".png";
  // Servers and tables name them; they must not lead elsewhere.
  if (!Files::IsInnerPath(name)) {
    LogError("Not a picture's name : {}", name);
    co_return "";
  }
  auto path = Files::PersistentFolder() + "/Assets/" + name;
  if (Files::Exists(path)) co_return path;
  auto config = Config::Instance();
  auto address = (config ? config->PictureUrl : "") + name;
  if (co_await FileDownloader::DownloadAsync(address, path, {}, false)) co_return path;
  LogWarning("Download failed : {}", address);
  co_return "";
}

Task<Shared<Sprite>> CloudStorageDownloader::LoadTextureSpriteAsync(std::string localPath) {
  co_return Sprite::Of(co_await DecodePictureAsync(std::move(localPath)));
}

Task<Shared<Sprite>> CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync(std::string folderPath,
                                                                               std::string fileName) {
  auto path = co_await DownloadTextureSpriteAsync(std::move(folderPath), std::move(fileName));
  if (path.empty()) co_return nullptr;
  try {
    co_return co_await LoadTextureSpriteAsync(path);
  } catch (const Cancelled&) {
    // A cancelled load says nothing about the file, which the handler below would delete.
    throw;
  } catch (const std::exception& error) {
    // A damaged one is fetched anew next time.
    LogError("{} : {}", path, error.what());
    Files::Delete(path);
    co_return nullptr;
  }
}

}  // namespace Korvane

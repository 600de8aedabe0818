#include "common/image/cloud_storage_downloader.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/config/config.h"

namespace Korvane {

Task<std::string> CloudStorageDownloader::DownloadTextureSpriteAsync(std::string folderPath,
                                                                     std::string fileName) {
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
  LogError("Download failed : {}", address);
  co_return "";
}

std::shared_ptr<Sprite> CloudStorageDownloader::LoadTextureSprite(const std::string& localPath) {
  auto bytes = Files::Read(localPath);
  if (!bytes) throw FileError("no file " + localPath);
  return Sprite::Of(Texture::Decode(*bytes));
}

Task<std::shared_ptr<Sprite>> CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync(
    std::string folderPath, std::string fileName) {
  auto path = co_await DownloadTextureSpriteAsync(std::move(folderPath), std::move(fileName));
  if (path.empty()) co_return nullptr;
  try {
    co_return LoadTextureSprite(path);
  } catch (const std::exception& error) {
    // A damaged one is fetched anew next time.
    LogError("{} : {}", path, error.what());
    Files::Delete(path);
    co_return nullptr;
  }
}

}  // namespace Korvane

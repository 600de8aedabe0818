#include "common/image/cloud_storage_downloader.h"

#include <future>

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "framework/data/assets/file_downloader.h"
#include "framework/data/config/config.h"

namespace Korvane {
namespace {

// The pictures that were used last, the newest at the end.
class DecodedPictures {
 public:
  static std::shared_ptr<Texture> Find(const std::string& path) {
    auto found = std::ranges::find(Kept(), path, &Picture::path);
    if (found == Kept().end()) return nullptr;
    std::rotate(found, found + 1, Kept().end());
    return Kept().back().texture;
  }
  static void Add(const std::string& path, std::shared_ptr<Texture> texture) {
    constexpr size_t most = 10;
    if (Find(path)) return;
    if (Kept().size() == most) Kept().erase(Kept().begin());
    Kept().push_back({path, std::move(texture)});
  }

 private:
  struct Picture {
    std::string path;
    std::shared_ptr<Texture> texture;
  };
  static std::vector<Picture>& Kept() {
    static auto& kept = *new std::vector<Picture>();
    return kept;
  }
};

std::string ReadPictureFile(const std::string& path) {
  auto bytes = Files::Read(path);
  if (!bytes) throw FileError("no file " + path);
  return std::move(*bytes);
}

// Beside the frames. It always takes the same number of them, so that runs repeat.
Task<std::shared_ptr<Texture>> DecodePictureAsync(std::string path) {
  constexpr int decodingFrames = 3;
  if (auto texture = DecodedPictures::Find(path)) co_return texture;
  auto decoding =
      std::async(std::launch::async, [bytes = ReadPictureFile(path)] { return Texture::Decode(bytes); });
  co_await Frames(decodingFrames);
  auto texture = decoding.get();
  DecodedPictures::Add(path, texture);
  co_return texture;
}

}  // namespace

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
  LogWarning("Download failed : {}", address);
  co_return "";
}

Task<std::shared_ptr<Sprite>> CloudStorageDownloader::LoadTextureSpriteAsync(std::string localPath) {
  co_return Sprite::Of(co_await DecodePictureAsync(std::move(localPath)));
}

Task<std::shared_ptr<Sprite>> CloudStorageDownloader::DownloadAndLoadTextureSpriteAsync(
    std::string folderPath, std::string fileName) {
  auto path = co_await DownloadTextureSpriteAsync(std::move(folderPath), std::move(fileName));
  if (path.empty()) co_return nullptr;
  try {
    co_return co_await LoadTextureSpriteAsync(path);
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    // A damaged one is fetched anew next time.
    LogError("{} : {}", path, error.what());
    Files::Delete(path);
    co_return nullptr;
  }
}

}  // namespace Korvane

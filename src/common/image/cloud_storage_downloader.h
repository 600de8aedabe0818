#pragma once

#include "engine/core/task.h"
#include "engine/draw/sprite.h"
#include "framework/framework.h"

namespace Korvane {

// Pictures of events, which change without a new version of the game. Each is fetched once and kept.
struct CloudStorageDownloader {
  // All pictures are PNG files, whatever ending is asked for. Null where it can't be had.
  static Task<Shared<Sprite>> DownloadAndLoadTextureSpriteAsync(std::string folderPath, std::string fileName);
  // Only fetches it: the path of its file, or an empty one.
  static Task<std::string> DownloadTextureSpriteAsync(std::string folderPath, std::string fileName);
  // What is kept already. Throws where that is no picture.
  static Task<Shared<Sprite>> LoadTextureSpriteAsync(std::string localPath);
};

}  // namespace Korvane

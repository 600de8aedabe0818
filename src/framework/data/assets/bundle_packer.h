#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/data/assets/asset_bundle_manager.h"

namespace Tarsel {

// The version of a file that is new or has changed: higher than any given out before, even when the folder
// was made anew since.
int NextVersion(const ListedFile* before);

// Makes the folder that a content server offers: bundles, the table of their contents, and the list of all
// files. A file's version grows only when its bytes have changed since the last packing into that folder.
//
//   BundlePacker packer("build/content/bundles/");
//   packer.Add("chara", {{"Chara/Hero01.png", bytes}}, {"common"});
//   packer.Finish();
class BundlePacker {
 public:
  explicit BundlePacker(std::string folder);

  // `files` are bytes by the path below the bundles' folder. A bundle named "…ondemand…" is fetched on first
  // use. Scenes go into a bundle named "scenes_" and the scene's name in small letters.
  void Add(const std::string& bundleName, const std::map<std::string, std::string>& files,
           std::vector<std::string> dependencies = {});
  // Writes table and list, and removes what is no longer offered.
  void Finish();

 private:
  void Write(const std::string& fileName, std::string bytes);

  std::string _folder;
  FileList _before, _now;
  AssetBundleList _contents;
};

}  // namespace Tarsel

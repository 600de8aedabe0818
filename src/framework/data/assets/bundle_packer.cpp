/*
 * Packs bundles into a folder and keeps a list of versions and sizes beside them. The constructor
 * reads the list of the last packing, Add and Finish send their files through Write, which
 * compares them with that packing, and Finish writes the new list last. So Finish has to come
 * once, after the last Add.
 */
#include "framework/data/assets/bundle_packer.h"

#include "engine/assets/bundle.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/msgpack.h"
#include "framework/data/config/config.h"

namespace Tarsel {

int NextVersion(const ListedFile* before) {
  using namespace std::chrono;
  auto since2020 = system_clock::now() - sys_days(2020y / January / 1);
  auto version = static_cast<int>(duration_cast<seconds>(since2020).count());
  // With 100 given out before and a clock that says 90, the result is 101.
  return before ? std::max(version, before->Version + 1) : version;
}

BundlePacker::BundlePacker(std::string folder) : _folder(std::move(folder)) {
  if (auto list = Files::Read(Files::Join(_folder, AssetBundleManager::ResourceListName)))
    _before = FromMessagePack<FileList>(*list);
}

void BundlePacker::Add(const std::string& bundleName, const std::map<std::string, std::string>& files,
                       std::vector<std::string> dependencies) {
  auto& contents = _contents[bundleName];
  contents.Dependencies = std::move(dependencies);
  std::map<std::string, std::string> packed;
  for (auto& [name, bytes] : files) {
    contents.Assets.push_back(Config::Instance()->AssetBundlesDirectory + "/" + name);
    // The table keeps "OnDemand/" in the asset's name, while the name inside the bundle goes
    // without it.
    packed[ReplaceAll(name, "OnDemand/", "")] = bytes;
  }
  Write(bundleName, Bundle::Pack(packed));
}

void BundlePacker::Finish() {
  Write(Config::Instance()->AssetBundleInfoFileName, ToMessagePack(_contents));
  auto& list = AssetBundleManager::ResourceListName;
  auto* before = _before.Find(list);
  // The old list holds an entry for itself, which _now still lacks. It is lent to the copy, or the
  // two could not be equal when nothing has changed.
  auto offered = _now;
  if (before) offered[list] = *before;
  if (before && offered == _before) return;
  _now[list].Version = NextVersion(before);
  Files::Write(Files::Join(_folder, list), ToMessagePack(_now));
  for (auto& [fileName, file] : _before)
    if (!_now.contains(fileName)) Files::Delete(Files::Join(_folder, fileName));
}

void BundlePacker::Write(const std::string& fileName, std::string bytes) {
  auto path = Files::Join(_folder, fileName);
  auto* before = _before.Find(fileName);
  auto stored = before ? Files::Read(path) : std::nullopt;
  // A prefix is enough because the stored file may carry a padding byte: 100 packed bytes match a
  // stored file of 101, which then keeps its size and version.
  bool same = stored && stored->starts_with(bytes);
  // By its size the game tells a new version from the one before, which a cache may still give out. What reads these
  // files stops where they say that they end.
  if (same)
    bytes = *stored;
  else if (before && std::ssize(bytes) == before->Size)
    bytes += '\0';
  _now[fileName] = {.Version = same ? before->Version : NextVersion(before),
                    .Size = static_cast<int>(bytes.size())};
  if (!same) Files::Write(path, bytes);
}

}  // namespace Tarsel

#pragma once

#include "engine/assets/asset.h"
#include "engine/core/ordered_map.h"
#include "engine/io/files.h"
#include "engine/reflect/type.h"

namespace engine {

// An archive of asset files. While it is open, LoadAsset finds what is in it.
class Bundle final : public FileAssetSource {
 public:
  // Null where the file isn't a whole bundle.
  static std::shared_ptr<Bundle> Open(const std::string& path);
  // Reads all of it. Throws FormatError where it isn't whole, or a file in it doesn't fit its checksum.
  static void Check(const std::string& path);
  // Gives the file back. What was loaded from it stays usable.
  void Close();

  // A file in it has turned out not to fit its checksum.
  bool IsDamaged() const { return _isDamaged; }
  // Another version has taken its place on the disk since it was opened.
  bool IsReplaced() const { return _reader && !_reader->IsAt(_path); }
  std::function<void()> OnDamaged;

  std::vector<std::string> FileNames() const;
  // Without extension, as Load takes them.
  std::vector<std::string> ScenePaths() const;

  // `files` are bytes by name, such as "Chara/Hero01.png". Returns the whole archive.
  static std::string Pack(const std::map<std::string, std::string>& files);

 protected:
  std::optional<std::string> Read(const std::string& file) override;

 private:
  struct Entry {
    FIELDS((int64_t, Offset), (int64_t, Size), (uint32_t, Sum))
  };
  using Index = OrderedMap<std::string, Entry>;

  void ReadIndex(const std::string& path);
  std::optional<std::string> ReadSound(const Entry& entry) const;

  std::string _path;
  Index _index;
  bool _isDamaged = false;
  int64_t _start = 0;  // of the first file's bytes
  std::unique_ptr<FileReader> _reader;
};

}  // namespace engine

/*
 * Packs named files into one archive and serves them back as assets. Open checks the index against
 * the file's length and then registers the bundle, so that LoadAsset can reach Read. Checksums are
 * compared only when a file's bytes are read, so damage inside a file shows at its first use, or
 * in Check, which reads the whole archive without registering it.
 */
#include "engine/assets/bundle.h"

#include <zlib.h>

#include "engine/core/log.h"
#include "engine/reflect/msgpack.h"

namespace engine {
namespace {

// The archive: this mark, the index's length as eight hexadecimal digits, the index, then the files' bytes.
constexpr std::string_view Mark = "BUNDLE1\n";
constexpr int64_t IndexStart = Mark.size() + 8;

uint32_t SumOf(std::string_view bytes) {
  return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

}  // namespace

void Bundle::ReadIndex(const std::string& path) {
  _path = path;
  _reader = std::make_unique<FileReader>(path);
  auto head = _reader->Read(0, IndexStart);
  if (!head || !head->starts_with(Mark)) throw FormatError("not a bundle");
  // The text ends behind the eight digits, which stops strtoul there. "0000001a" gives 26, so the
  // files' bytes start at 16 + 26 = 42.
  auto length = static_cast<int64_t>(std::strtoul(head->c_str() + Mark.size(), nullptr, 16));
  _start = IndexStart + length;
  _index = FromMessagePack<Index>(_reader->Read(IndexStart, length).value_or(""));
  int64_t end = _start;
  // Files must follow each other without gaps, in the index's order: sizes of 10 and 5 need
  // offsets of 0 and 10. Size is held against the archive's own before it is added, so that a wild
  // number can't spoil the sum.
  for (auto& [name, entry] : _index) {
    if (entry.Size < 0 || entry.Size > _reader->Size() || entry.Offset != end - _start)
      throw FormatError(name + " isn't where the index says");
    end += entry.Size;
  }
  // Catches an archive that was cut short behind a whole index.
  if (end > _reader->Size()) throw FormatError(fmt::format("{} bytes instead of {}", _reader->Size(), end));
}

std::shared_ptr<Bundle> Bundle::Open(const std::string& path) {
  if (!Files::Exists(path)) return nullptr;
  auto bundle = std::make_shared<Bundle>();
  try {
    bundle->ReadIndex(path);
  } catch (const FormatError& error) {
    LogError("{} is damaged: {}", path, error.what());
    return nullptr;
  }
  // Only after ReadIndex has succeeded, so LoadAsset never asks a bundle with a bad index.
  AddAssetSource(bundle);
  return bundle;
}

void Bundle::Check(const std::string& path) {
  Bundle bundle;
  bundle.ReadIndex(path);
  for (auto& [name, entry] : bundle._index)
    if (!bundle.ReadSound(entry)) throw FormatError(name + " doesn't fit its checksum");
}

void Bundle::Close() {
  // Without a reader Read finds nothing, even for someone who still holds the bundle. The removal
  // comes last because it may let go of the last reference to it.
  _reader.reset();
  RemoveAssetSource(*this);
}

std::vector<std::string> Bundle::FileNames() const {
  std::vector<std::string> names;
  for (auto& [name, entry] : _index) names.push_back(name);
  return names;
}

std::vector<std::string> Bundle::ScenePaths() const {
  std::vector<std::string> paths;
  for (auto& [name, entry] : _index)
    if (IsFileOf(AssetKind::Scene, name)) paths.push_back(AssetPathOf(name));
  return paths;
}

std::string Bundle::Pack(const std::map<std::string, std::string>& files) {
  Index index;
  std::string content;
  for (auto& [name, bytes] : files) {
    auto& entry = index[name];
    // Counted from the first file's byte, since the index's own length isn't known until it is
    // packed.
    entry.Offset = static_cast<int64_t>(content.size());
    entry.Size = static_cast<int64_t>(bytes.size());
    entry.Sum = SumOf(bytes);
    content += bytes;
  }
  auto packed = ToMessagePack(index);
  return fmt::format("{}{:08x}", Mark, packed.size()) + packed + content;
}

std::optional<std::string> Bundle::Read(const std::string& file) {
  auto* entry = _index.Find(file);
  if (!entry || !_reader) return std::nullopt;
  if (auto bytes = ReadSound(*entry)) return bytes;
  LogError("{} is damaged in its bundle", file);
  // The flag is set before the handler runs, and with no handler too. Further damaged files are
  // logged but don't call it again.
  if (!std::exchange(_isDamaged, true) && OnDamaged) OnDamaged();
  return std::nullopt;
}

std::optional<std::string> Bundle::ReadSound(const Entry& entry) const {
  auto bytes = _reader->Read(_start + entry.Offset, entry.Size);
  return bytes && SumOf(*bytes) == entry.Sum ? std::move(bytes) : std::nullopt;
}

}  // namespace engine

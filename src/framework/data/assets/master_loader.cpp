#include "framework/data/assets/master_loader.h"

#include "engine/io/files.h"

namespace Tarsel {
namespace {

auto& Source() {
  static std::function<std::string(std::string_view)> source;
  return source;
}

auto& Tables() {
  static std::vector<void (*)()> tables;
  return tables;
}

}  // namespace

std::string MasterLoader::DirectoryName = "Master/";

std::string MasterLoader::PathOf(std::string_view recordClass) {
  return fmt::format("{}/{}{}.msgpack", Files::PersistentFolder(), DirectoryName, recordClass);
}

std::string MasterLoader::Load(std::string_view recordClass) {
  if (Source()) return Source()(recordClass);
  auto path = PathOf(recordClass);
  auto bytes = Files::Read(path);
  if (!bytes) throw FileError(path + " is missing");
  return *bytes;
}

void MasterLoader::SetSource(std::function<std::string(std::string_view recordClass)> source) {
  Source() = std::move(source);
  ClearCacheAll();
}

void MasterLoader::ClearCacheAll() {
  for (auto clearCache : Tables()) clearCache();
}

void MasterLoader::OnClearCacheAll(void (*clearCache)()) { Tables().push_back(clearCache); }

}  // namespace Tarsel

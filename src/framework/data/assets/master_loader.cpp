/*
 * Finds the bytes of a master table, from a replaceable source or from an encrypted file, and
 * tells the tables in use when to forget what they have read. Load prefers the source; otherwise
 * it reads the file, unwraps it and publishes the class name on Damaged if that fails. Tables
 * register a clearing function, which ClearCacheAll calls.
 */
#include "framework/data/assets/master_loader.h"

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "framework/data/config/config.h"
#include "framework/data/util/base64.h"

namespace Tarsel {
namespace {

auto& Source() {
  static std::function<std::string(std::string_view)> source;
  return source;
}

auto& Tables() {
  static std::vector<std::function<void()>> tables;
  return tables;
}

// The one of the save records.
CryptoManager Crypto() {
  auto config = Config::Instance();
  if (!config) throw CryptoError("no key for master files");
  return CryptoManager(config->SaveDataCryptoKey, config->DefaultCryptoOption);
}

}  // namespace

std::string MasterLoader::DirectoryName = "Master/";

std::string MasterLoader::PathOf(std::string_view recordClass) {
  return fmt::format("{}/{}{}.msgpack", Files::PersistentFolder(), DirectoryName, recordClass);
}

std::string MasterLoader::Load(std::string_view recordClass) {
  // What a source returns is handed on as it is, so it has to be plain MessagePack without the
  // wrapping.
  if (Source()) return Source()(recordClass);
  auto path = PathOf(recordClass);
  auto bytes = Files::Read(path);
  // A missing file throws but isn't published as damaged.
  if (!bytes) throw FileError(path + " is missing");
  try {
    return Unwrap(*bytes);
  } catch (const std::exception&) {
    Damaged().Publish(std::string(recordClass));
    throw;
  }
}

bool MasterLoader::Exists(std::string_view recordClass) {
  return Source() || Files::Exists(PathOf(recordClass));
}

std::string MasterLoader::Unwrap(std::string_view fileBytes) {
  // Wrap encodes first and encrypts second, so this undoes the two in the opposite order.
  return FromBase64(Crypto().Decrypt(fileBytes));
}

std::string MasterLoader::Wrap(std::string_view messagePack) {
  return Crypto().Encrypt(ToBase64(messagePack));
}

Subject<std::string>& MasterLoader::Damaged() {
  static Subject<std::string> damaged;
  return damaged;
}

void MasterLoader::SetSource(std::function<std::string(std::string_view recordClass)> source) {
  Source() = std::move(source);
  // Tables read from the previous source would otherwise stay in use.
  ClearCacheAll();
}

void MasterLoader::ClearCacheAll() {
  for (auto clearCache : Tables()) clearCache();
}

void MasterLoader::OnClearCacheAll(std::function<void()> clearCache) {
  // Entries aren't taken out again, so whatever the function refers to must outlive the last
  // clearing.
  Tables().push_back(std::move(clearCache));
}

}  // namespace Tarsel

/*
 * Keeps records as text in the preferences store: serialized, encrypted and then put in Base64,
 * and the same steps backwards on reading. The cipher and the serializer are shared by all records
 * and must be set before a record is written or a stored one is read, or a logic_error is thrown.
 * Changes are flushed at once.
 */
#include "framework/data/save/save_data.h"

#include "engine/io/preferences.h"
#include "framework/data/util/base64.h"

namespace Tarsel {
namespace {

std::optional<CryptoManager> crypto;
std::shared_ptr<ISerializer> serializer;

void CheckSettings() {
  if (!crypto || !serializer) throw std::logic_error("save records have no key or no serializer yet");
}

}  // namespace

void SaveDataManager::SetCrypto(std::string_view base64Key, CryptoOption option) {
  crypto.emplace(base64Key, option);
}
void SaveDataManager::SetSerializer(std::shared_ptr<ISerializer> value) { serializer = std::move(value); }

void SaveDataManager::DeleteAll() {
  Preferences::DeleteAll();
  Preferences::Flush();
}

std::string SaveDataManager::KeyOf(std::string_view recordName) {
  // The prefix is part of the key, so records saved under one prefix aren't found under another.
  return ToBase64(SaveKeyPrefix + std::string(recordName));
}

bool SaveDataManager::Has(const std::string& key) { return Preferences::Has(key); }

void SaveDataManager::Read(const std::string& key, const Type& type, void* record) {
  auto text = Preferences::GetString(key);
  // An empty text leaves the record with the values it came with, and needs neither key nor
  // serializer.
  if (text.empty()) return;
  CheckSettings();
  serializer->Read(crypto->Decrypt(FromBase64(text)), type, record);
}

bool SaveDataManager::Write(const std::string& key, const Type& type, const void* record) {
  CheckSettings();
  // The whole text is made before the store is touched, so an exception on the way leaves the old
  // one in place.
  return WriteText(key, ToBase64(crypto->Encrypt(serializer->Write(type, record))));
}

bool SaveDataManager::WriteText(const std::string& key, std::string text) {
  if (text.empty()) return true;
  Preferences::SetString(key, std::move(text));
  return Preferences::Flush();
}

void SaveDataManager::Delete(const std::string& key) {
  if (!Preferences::Has(key)) return;
  Preferences::Delete(key);
  Preferences::Flush();
}

}  // namespace Tarsel

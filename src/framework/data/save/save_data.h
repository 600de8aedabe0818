#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "framework/data/crypto/crypto_manager.h"
#include "framework/data/serializer/serializer.h"

namespace Tarsel {

// How all save records are written. Start-up sets this before the first record is touched.
class SaveDataManager {
 public:
  inline static std::string SaveKeyPrefix;
  static void SetCrypto(std::string_view base64Key, CryptoOption option);
  static void SetSerializer(std::shared_ptr<ISerializer> serializer);
  // Clears the whole preferences store.
  static void DeleteAll();

 private:
  template <class Record>
  friend struct SaveData;

  static std::string KeyOf(std::string_view recordName);
  static bool Has(const std::string& key);
  static void Read(const std::string& key, const Type& type, void* record);
  static bool Write(const std::string& key, const Type& type, const void* record);
  static bool WriteText(const std::string& key, std::string text);
  static void Delete(const std::string& key);
};

// A record that the client keeps on the device, encrypted. Its name makes the key, so it never changes:
//
//   struct UserAccount : SaveData<UserAccount> {
//     static constexpr std::string_view SaveName = "Korvane.Core.UserAccount";
//     FIELDS((int64_t, Uuid), (std::string, Email))
//   };
template <class Record>
struct SaveData {
  static std::string SaveKey() { return SaveDataManager::KeyOf(Record::SaveName); }
  static bool IsExist() { return SaveDataManager::Has(SaveKey()); }

  // A fresh record where none was saved. One that can't be read throws, and stays as it is.
  static Record Load() {
    Record record;
    SaveDataManager::Read(SaveKey(), TypeOf<Record>(), &record);
    return record;
  }
  // False where the device has no room now; the next save of any record has it too.
  bool Save() const {
    return SaveDataManager::Write(SaveKey(), TypeOf<Record>(), static_cast<const Record*>(this));
  }
  // Puts back a text that was stored under the key before. An empty one changes nothing.
  static void SaveFromBackUp(std::string text) { SaveDataManager::WriteText(SaveKey(), std::move(text)); }
  static void Delete() { SaveDataManager::Delete(SaveKey()); }
};

}  // namespace Tarsel

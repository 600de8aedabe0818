/*
 * Follows a record through its layers: JSON, encrypted, written as Base64 and stored in the
 * preferences under the Base64 of prefix and SaveName. openssl opens the stored text to prove that
 * format. Prefix, crypto and serializer are static settings of SaveDataManager, so the fixture
 * sets them anew before each test.
 */
#include "framework/data/save/save_data.h"

#include <gtest/gtest.h>

#include "engine/io/preferences.h"
#include "framework/data/util/base64.h"
#include "framework/data/util/date_time.h"
#include "support/shell.h"

namespace Tarsel {
namespace {

struct Account : SaveData<Account> {
  static constexpr std::string_view SaveName = "Korvane.Core.Account";
  // The 1 is Level's default, which Load returns while nothing is stored.
  FIELDS((int64_t, Uuid), (NullableString, Email), (DateTime, Seen), (int, Level, 1))
};

class SaveDataTest : public testing::Test {
 protected:
  SaveDataTest() {
    Preferences::Reload();
    SaveDataManager::SaveKeyPrefix = "DEV";
    SaveDataManager::SetCrypto("AAECAwQFBgcICQoLDA0ODw==", {});
    SaveDataManager::SetSerializer(std::make_shared<ObjectJsonSerializer>());
  }
  TempFolder _folder;
};

TEST_F(SaveDataTest, OpensslOpensARecord) {
  EXPECT_FALSE(Account::IsExist());
  EXPECT_EQ(Account::Load().Level, 1);
  Account account;
  account.Uuid = 77;
  account.Seen = DateTime::Of(2024, 3, 5);
  account.Save();

  Preferences::Reload();
  auto text = Preferences::GetString(ToBase64("DEVKorvane.Core.Account"));
  auto blob = FromBase64(text);
  auto command =
      "openssl enc -d -aes-128-cbc -K 000102030405060708090a0b0c0d0e0f -iv " + ToHex(blob.substr(0, 16));
  EXPECT_EQ(Shell(command, blob.substr(16)),
            R"({"Uuid":77,"Email":null,"Seen":"2024-03-05T00:00:00.0000000","Level":1})");

  auto loaded = Account::Load();
  EXPECT_EQ(loaded.Uuid, 77);
  EXPECT_EQ(loaded.Seen, account.Seen);
  loaded.Uuid = 78;
  loaded.Save();
  // An empty backup changes nothing, so 78 stays. The text taken earlier, still encrypted, then
  // brings back 77.
  Account::SaveFromBackUp("");
  EXPECT_EQ(Account::Load().Uuid, 78);
  Account::SaveFromBackUp(text);
  EXPECT_EQ(Account::Load().Uuid, 77);
  Account::Delete();
  EXPECT_FALSE(Account::IsExist());
}

TEST_F(SaveDataTest, ARecordThatCantBeReadFailsAndStays) {
  Account().Save();
  // With another key the load fails, but the record must not be deleted or overwritten: the first
  // key opens it again below.
  SaveDataManager::SetCrypto("AAAAAAAAAAAAAAAAAAAAAA==", {});
  EXPECT_ANY_THROW(Account::Load());
  EXPECT_TRUE(Account::IsExist());
  SaveDataManager::SetCrypto("AAECAwQFBgcICQoLDA0ODw==", {});
  EXPECT_EQ(Account::Load().Level, 1);
}

}  // namespace
}  // namespace Tarsel

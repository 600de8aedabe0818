/*
 * Checks how a text key turns into the words a player sees, both for texts from a language file
 * and for rows of the master tables. The constructor picks English and makes an empty system
 * localization, which a test fills by writing a file with Ship and then calling Load. Table rows
 * need no such step and are found as soon as they are added. The language lives in the saved
 * options, which outlast a test, so the destructor sets it to Invalid.
 */
#include "common/localization/localize.h"

#include "engine/io/files.h"
#include "engine_test.h"
#include "framework/data/serializer/serializer.h"
#include "support/master_rows.h"
#include "support/temp_folder.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

class LocalizeTest : public EngineTest {
 protected:
  LocalizeTest() {
    SetLanguage(E_Language::Eng);
    SystemLocalization::Current = std::make_unique<SystemLocalization>();
  }
  ~LocalizeTest() override {
    SystemLocalization::Current = nullptr;
    SetLanguage(E_Language::Invalid);
  }
  static void SetLanguage(E_Language language) {
    OptionSaveData::Instance().LanguageIndex = static_cast<int>(language);
  }
  void Ship(std::string language, std::string_view text) {
    Files::Write(_folder / ("shipped/Resources/Localization/" + language + ".txt"), text);
  }

  MasterRows rows;

 private:
  TempFolder _folder;
};

TEST_F(LocalizeTest, BuiltinTextsAreReadLineByLine) {
  // One text holds the line cases: both line endings, = or a tab as separator, a second = that
  // stays in the value, a line without a separator, a repeated key whose first value wins, and an
  // end without a line break.
  Ship("Eng", "A = B=C \r\nTab\tvalue\n\nnothing\nA=again\nEmpty=\nLast=\\n stays");
  SystemLocalization::Current->Load();
  EXPECT_TRUE(Logged("has the text A twice"));
  rows.Add<LocalizeMaster>({.Key = "Empty", .Eng = "from the table"});
  struct {
    // The key is trimmed for the search, so " A " finds B=C, but an unknown key comes back with
    // its spaces.
    std::string key, text;
  } cases[] = {{"A", "B=C"},
               {" A ", "B=C"},
               {"Tab", "value"},
               {"nothing", "nothing"},
               {"Last", "\\n stays"},
               {"Empty", "from the table"},
               {" unknown ", " unknown "},
               {"", ""}};
  for (auto& [key, text] : cases) EXPECT_EQ(Localize::Get(key), text) << key;
}

TEST_F(LocalizeTest, TableTextsFollowThePlayersLanguage) {
  // In table texts // becomes /, \n a line break and \c a comma, while a built-in text keeps its
  // \n as written.
  rows.Add<LocalizeMaster>({.Key = "Hall", .Kor = "홀", .Eng = "Hall//Door\\nopen\\c now", .Jpn = "広間"});
  rows.Add<LocalizeMaster>({.Key = "Bare", .Kor = "문"});
  rows.Add<LocalizeMaster>({.Key = "SYSTEM_SETTING_JPN", .Eng = "Japanese", .Jpn = "日本語"});
  EXPECT_EQ(Localize::Get("Hall"), "Hall/Door\nopen, now");
  // Bare has no English text, so the Korean one steps in.
  EXPECT_EQ(Localize::Get("Bare"), "문");
  // A language is named in its own words, so the Jpn column is read although English is set.
  EXPECT_EQ(Localize::GetLanguageNameText(E_Language::Jpn), "日本語");
  SetLanguage(E_Language::Jpn);
  EXPECT_EQ(Localize::Get("Hall"), "広間");
  SetLanguage(E_Language::Invalid);  // a new installation
  EXPECT_EQ(Localize::Get("Hall"), "Hall/Door\nopen, now");
}

TEST_F(LocalizeTest, StoriesNameThePlayer) {
  rows.Add<DialogueLocalizeMaster>({.id = 1, .Key = "Hello", .Eng = "Hello [name]\\c take {0}"});
  // The braces in the name show that it is put in as it stands and not taken for a placeholder
  // like {0}.
  DialogueLocalize::PlayerName = [] { return std::string("{Ari}"); };
  EXPECT_EQ(DialogueLocalize::Get("Hello", {3}), "Hello {Ari}, take 3");
  EXPECT_EQ(LocalizeDialogue::Get("Hello"), "Hello [name]\\c take {0}");
  EXPECT_EQ(LocalizeDialogue::Get("Nobody", "fallback"), "fallback");
  EXPECT_EQ(DialogueLocalize::Get("Nobody"), "Nobody");
  DialogueLocalize::PlayerName = [] { return std::string(); };
}

}  // namespace
}  // namespace Korvane

/*
 * Checks the sample's source tables and files as they are written, before the game reads them as
 * masters. The fixture reads all tables for each test, and the packer's functions put what they
 * find wrong into one list of complaints. Tests that end by asking for an empty list thus also
 * fail on what the reading itself complained of.
 */
#include "engine/core/text.h"
#include "engine/draw/icon_sheet.h"
#include "packer/kinds.h"
#include "packer/references.h"
#include "packer/voices.h"
#include "sample_content.h"

// What the sample keeps to, and other content needn't.
namespace Korvane {
namespace {

// Korean counts with a word behind each number, and its endings tell who speaks: people and their letters close
// with -요, the game itself with -니다. Questions and requests (-까요, -세요) are alike.
std::string KoreanFaultOf(std::string_view key, std::string_view text) {
  for (size_t at = 0; (at = text.find('{', at)) != text.npos;) {
    // Only a placeholder that begins with a capital, such as {A B C}, is taken for a figure;
    // others may stand without a counter.
    bool isFigure = std::isupper(static_cast<unsigned char>(text[at + 1]));
    // Goes on behind the closing brace. Without one, npos is cut down to the last index, so at
    // becomes size() and the search ends.
    at = std::min(text.find('}', at), text.size() - 1) + 1;
    if (isFigure && (at == text.size() || std::string_view(" ).,").find(text[at]) != text.npos))
      return "a figure has no counter behind it";
  }
  // People and letters are let off only here, after their figures have been checked.
  if (key.find("LINE_") != key.npos || key.starts_with("MAIL_")) return "";
  // Only -요 before a full stop is looked for, so questions in -까요? never match. Before it, 세 marks
  // a request, and 필 makes 필요, which is a word and no ending.
  for (size_t at = 0; (at = text.find("요.", at)) != text.npos; ++at)
    if (!text.substr(0, at).ends_with("세") && !text.substr(0, at).ends_with("필"))
      return "ends in -요, where the game says -니다";
  return "";
}

class SampleMannersTest : public testing::Test {
 protected:
  // Must stand before _tables, whose initializer already writes to it.
  Complaints _complaints;
  SourceTables _tables = ReadSourceTables("sandbox/content/master", _complaints);
};

TEST_F(SampleMannersTest, KoreanCountsWithCountersAndSpeaksInOneRegister) {
  // These must fail, or a check that finds nothing would pass for good texts: a space behind a
  // figure, a bracket behind one, and -요 from the game itself.
  for (auto& [key, text] : {std::pair("PENNY", "영혼을 {A B C} 얻습니다."),
                            {"MOTHS", "적마다(최대 {A B C})"},
                            {"TELL", "끝났어요."}})
    EXPECT_NE(KoreanFaultOf(key, text), "") << text;
  // The key ends at the first tab, space or equals sign; a line without any is its own key.
  for (auto& line : Split(Files::Read("sandbox/content/Resources/Localization/Kor.txt").value(), '\n'))
    EXPECT_EQ(KoreanFaultOf(line.substr(0, line.find_first_of("\t =")), line), "") << line;
  auto& texts = _tables.at("LocalizeMaster");
  for (size_t row = 0; row < texts.Count(); ++row)
    EXPECT_EQ(KoreanFaultOf(texts.Text(row, texts.KeyColumn()), texts.Text(row, *texts.Column("Kor"))), "")
        << texts.Place(row, "Kor");
}

// It shows all that the game can do, by pictures and names that tell things apart.
TEST_F(SampleMannersTest, EveryKindIsThereAndEverythingHasItsPicture) {
  CheckKindsInUse(_tables, _complaints);
  CheckSampleRows(_tables, _complaints);
  EXPECT_THAT(_complaints, testing::IsEmpty());
  IconSheet icons(Files::Read("sandbox/content/Resources/Icons.txt").value());
  for (auto name : {"CosmeticMaster", "EquipMaster", "EquipSkillMaster", "HeroSkillMaster",
                    "HeroTagSkillMaster", "ItemMaster", "RevenantAbilityMaster", "TimeEffectMaster"}) {
    auto& table = _tables.at(name);
    for (size_t row = 0; row < table.Count(); ++row) {
      auto icon = table.Text(row, *table.Column("Icon"));
      EXPECT_TRUE(icon.empty() || icons.Find(icon)) << table.Place(row, "Icon") << icon;
    }
  }
}

TEST_F(SampleMannersTest, EveryHeroHasAVoiceForEveryLine) {
  auto voices = SingVoices("sandbox/content/Voices.json", _complaints);
  auto &heroes = _tables.at("RevenantMaster"), &lines = _tables.at("CharacterVoiceMaster");
  for (size_t hero = 0; hero < heroes.Count(); ++hero)
    for (size_t line = 0; line < lines.Count(); ++line) {
      // The name is both folder and start of the file name: Aster with an extension Hit would need
      // Aster/Aster_Hit.tune.json.
      auto name = heroes.Text(hero, *heroes.Column("Name"));
      auto file = fmt::format("Sound/Voice/jpn/{0}/{0}_{1}.tune.json", name,
                              lines.Text(line, *lines.Column("SoundKeyExtension")));
      EXPECT_TRUE(voices.contains(file)) << file;
    }
  EXPECT_THAT(_complaints, testing::IsEmpty());
}

}  // namespace
}  // namespace Korvane

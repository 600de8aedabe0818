/*
 * Turns text keys into text in the language of the options. Localize asks the texts that ship with
 * the application first, then the master table, and falls back to the key; the dialogue lookups
 * read only their own table. Both tables go through CellText, so the fallback to Korean is the
 * same for both. SystemLocalization::Load must run before its Get can find anything, and again
 * after a change of language: it holds one language, while the table lookups ask for the player's
 * language on every call.
 */
#include "common/localization/localize.h"

#include "core/util/project_util.h"
#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "framework/upward.h"
#include "userdata/account/user_data_model.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {
namespace {

std::shared_ptr<TextAsset> TextsIn(E_Language language) {
  return LoadAsset<TextAsset>("Localization/" + EnumName(language));
}

template <class Row>
std::string CellText(const Row& row, E_Language language) {
  // Korean has no test here: text stays empty and the last line takes that column, the same path
  // as for an empty English or Japanese cell.
  std::string text;
  if (language == E_Language::Eng) text = ProjectUtil::CheckString(row.Eng);
  if (language == E_Language::Jpn) text = ProjectUtil::CheckString(row.Jpn);
  return text.empty() ? ProjectUtil::CheckString(row.Kor) : text;
}

E_Language PlayersLanguage() { return OptionSaveData::Instance().Language(); }

Row<DialogueLocalizeMaster> FindLine(std::string_view key) {
  return key.empty() ? nullptr
                     : DialogueLocalizeMaster::First<&DialogueLocalizeMaster::Key>(NullableString(key));
}

// "Hi\c [name]" becomes "Hi, Ann" for a player called Ann. Without a name the placeholder stays in
// the text.
std::string WithName(std::string text) {
  auto name = DialogueLocalize::PlayerName();
  if (!name.empty()) text = ReplaceAll(text, "[name]", name);
  return ReplaceAll(text, "\\c", ",");
}

}  // namespace

void SystemLocalization::Load() {
  auto file = TextsIn(PlayersLanguage());
  if (!file) file = TextsIn(E_Language::Eng);
  if (!file) return LogError("Not found Locale Language file");

  // Cleared only once a file is there, so a failed load keeps the texts it had.
  _currentLanguageStrings.clear();
  auto lines = Split(ReplaceAll(ReplaceAll(file->Bytes, "\r\n", "\n"), "\n\r", "\n"), '\n');
  for (std::string_view line : lines) {
    // Only the first separator splits: "A=B=C" is the key A with the text "B=C". Lines without one
    // are skipped.
    auto separator = line.find_first_of("\t=");
    if (separator == line.npos) continue;
    auto key = Trim(line.substr(0, separator));
    // emplace keeps the first text of a key; a later one is only logged.
    if (!_currentLanguageStrings.emplace(key, Trim(line.substr(separator + 1))).second)
      LogError("{} has the text {} twice", file->Path(), key);
  }
}

// The reference points into the map, so it holds only until the next Load.
const std::string& SystemLocalization::Get(std::string_view key) const {
  static const std::string none;
  auto found = _currentLanguageStrings.find(std::string(key));
  return found == _currentLanguageStrings.end() ? none : found->second;
}

std::string Localize::Get(std::string_view key) {
  auto bare = Trim(key);
  if (bare.empty()) return std::string(key);
  // An empty text counts as unknown, which lets the table answer instead.
  if (SystemLocalization::Current)
    if (auto& text = SystemLocalization::Current->Get(bare); !text.empty()) return text;
  auto row = LocalizeMaster::GetOrDefault(bare);
  return row ? GetLocalizedText(*row, PlayersLanguage()) : std::string(key);
}

std::string Localize::Get(std::string_view key, const TextArguments& param) {
  return key.empty() ? "" : FormatText(Get(key), param);
}

std::string Localize::Get(E_Localize key, std::string argument) {
  return Get(EnumName(key), TextArguments{std::move(argument)});
}

std::string Localize::GetLanguageNameText(E_Language language) {
  auto nameIn = [](E_Language named) {
    return LocalizeMaster::GetOrDefault("SYSTEM_SETTING_" + ToUpper(EnumName(named)));
  };
  // Looks for a row such as SYSTEM_SETTING_ENG and reads it in that same language, not the
  // player's.
  auto row = nameIn(language);
  if (!row) row = nameIn(E_Language::Kor);
  return row ? GetLocalizedText(*row, language) : EnumName(language);
}

std::string Localize::GetLocalizedText(const LocalizeMaster& row, E_Language language) {
  return ReplaceAll(CellText(row, language), "\\c", ",");
}

std::string DialogueLocalize::Get(std::string_view key) {
  auto row = FindLine(Trim(key));
  return row ? WithName(GetLocalizedText(*row, PlayersLanguage())) : std::string(key);
}

std::string DialogueLocalize::Get(std::string_view key, const TextArguments& param) {
  auto row = FindLine(Trim(key));
  // The name goes in last: braces in it are no placeholders.
  return row ? WithName(FormatText(GetLocalizedText(*row, PlayersLanguage()), param))
             : FormatText(key, param);
}

std::string DialogueLocalize::GetLocalizedText(const DialogueLocalizeMaster& row, E_Language language) {
  return CellText(row, language);
}

// The key is looked up untrimmed, and neither "[name]" nor "\c" is replaced. A default that isn't
// empty goes before the key.
std::string LocalizeDialogue::Get(std::string_view key, std::string_view defaultString) {
  auto row = FindLine(key);
  if (row) return DialogueLocalize::GetLocalizedText(*row, PlayersLanguage());
  return std::string(defaultString.empty() ? key : defaultString);
}

std::string LocalizeDialogue::Get(std::string_view key, const TextArguments& param) {
  return FormatText(Get(key), param);
}

}  // namespace Korvane

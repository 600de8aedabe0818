/*
 * Fills figures from the tables into the texts of LocalizeMaster, and checks that the texts agree
 * between the languages and exist where they are named. FillInFigures rewrites the cells in place
 * through WithFigures and FigureOf, whose FormatError it turns into a complaint. CheckTexts
 * compares the arguments of the shipped files and of the table with the English ones. The keys
 * that it returns are what CheckNamedTexts looks through, besides those of the table.
 */
#include "texts.h"

#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/reflect/json.h"

namespace Korvane {
namespace {

constexpr std::string_view Languages[] = {"Eng", "Kor", "Jpn"};

std::string Trim(std::string_view text) {
  // The \r is what a file with Windows line ends leaves at the end of each line when it is split
  // at \n.
  auto start = text.find_first_not_of(" \t\r");
  return start == text.npos ? ""
                            : std::string(text.substr(start, text.find_last_not_of(" \t\r") + 1 - start));
}

// The arguments and figures that a text shows: "{1} of {0}" → "{0}", "{1}".
std::set<std::string> Arguments(std::string_view text) {
  std::set<std::string> arguments;
  for (size_t i = 0; (i = text.find('{', i)) != text.npos; ++i) {
    // Stops before a colon, so that {0:N0} and {0} count as the same argument. A bare {} is
    // skipped, and being a set, the result ignores order and repetition.
    auto end = text.find_first_of(":}", i);
    if (end != text.npos && end > i + 1) arguments.emplace(text.substr(i, end - i));
  }
  return arguments;
}

using Texts = std::map<std::string, std::string>;

Texts ReadTexts(const std::string& file, Complaints& complaints) {
  Texts texts;
  auto bytes = Files::Read(file);
  if (!bytes) complaints.push_back(file + " is missing");
  int number = 0;
  for (auto& line : Split(bytes.value_or(""), '\n')) {
    ++number;
    if (Trim(line).empty()) continue;
    // Only the first separator cuts: "A = b = c" gives the text "b = c". Without one, the whole
    // line is the key and the text is empty.
    auto cut = std::min(line.find_first_of("\t="), line.size());
    auto text = cut == line.size() ? "" : Trim(line.substr(cut + 1));
    auto key = Trim(line.substr(0, cut));
    if (text.empty()) complaints.push_back(fmt::format("{}:{}: no \"KEY = text\"", file, number));
    // The first text of a key stays. An empty one is kept too, so CheckTexts doesn't call the key
    // missing as well.
    if (!texts.emplace(key, text).second)
      complaints.push_back(fmt::format("{}:{}: {} stands twice", file, number, key));
  }
  return texts;
}

std::string FigureOf(const SourceTables& tables, const std::vector<std::string>& words) {
  auto table = words.size() >= 3 ? tables.find(words[0]) : tables.end();
  if (table == tables.end()) throw FormatError("names no table, row and column");
  auto* column = table->second.Column(words[2]);
  auto& rows = table->second;
  // Goes through all rows by the key column before it tries SkillId, and then Key. A name column
  // that the table lacks is passed over.
  for (auto* name : {&rows.KeyColumn(), rows.Column("SkillId"), rows.Column("Key")})
    for (size_t row = 0; column && name && row < rows.Count(); ++row)
      if (rows.Text(row, *name) == words[1] && rows.Number(row, *column) != 0) {
        if (words.size() > 3 && !words[3].starts_with('/'))
          throw FormatError("takes a divisor only as \"/10\"");
        auto divisor = words.size() > 3 ? FromJson<double>(words[3].substr(1)) : 1;
        // A cell of -250 with "/10" gives "25".
        return fmt::format("{:g}", std::abs(rows.Number(row, *column)) / divisor);
      }
  throw FormatError("names nothing that is there");
}

std::string WithFigures(const SourceTables& tables, std::string text) {
  for (size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) {
    auto end = text.find('}', at);
    // A capital letter after the brace marks a figure; {0} and its like stay as they are.
    if (end == text.npos || !std::isupper(static_cast<unsigned char>(text[at + 1]))) continue;
    text.replace(at, end + 1 - at, FigureOf(tables, Split(text.substr(at + 1, end - at - 1), ' ')));
  }
  return text;
}

std::set<std::string> KeysOfLayout(std::string_view layout) {
  std::set<std::string> keys;
  // A key runs from the @ to the next space or quote: "@SLOT_$_NAME" gives SLOT_1_NAME.
  for (size_t at = 0; (at = layout.find('@', at)) != layout.npos;) {
    auto end = layout.find_first_of(" \"", ++at);
    // Of a part that is repeated, the first one's.
    keys.insert(ReplaceAll(std::string(layout.substr(at, end - at)), "$", "1"));
  }
  return keys;
}

// The names that the player reads over their words.
std::set<std::string> SpeakersOfScript(std::string_view script) {
  std::set<std::string> keys;
  for (auto& line : Split(script, '\n')) {
    auto words = Split(Trim(line), ' ');
    std::erase(words, "");
    if (words.size() < 2 || words[0] != "say" || words[1] == "player") continue;
    // "say aster" needs HERO_ASTER_NAME, while a name with an underscore is taken as the key
    // itself.
    bool isKey = words[1].find('_') != std::string::npos;
    keys.insert(isKey ? words[1] : fmt::format("HERO_{}_NAME", ToUpper(words[1])));
  }
  return keys;
}

}  // namespace

void FillInFigures(SourceTables& tables, Complaints& complaints) {
  auto& texts = tables.at("LocalizeMaster");
  for (size_t row = 0; row < texts.Count(); ++row) {
    for (auto language : Languages) {
      auto& column = *texts.Column(language);
      try {
        // Where WithFigures throws, SetText isn't reached and the cell keeps its text as written.
        texts.SetText(row, column, WithFigures(tables, texts.Text(row, column)));
      } catch (const FormatError& error) {
        complaints.push_back(texts.Place(row, language) + "a figure " + error.what());
      }
    }
  }
}

std::set<std::string> CheckTexts(const std::string& folder, const SourceTable& table,
                                 Complaints& complaints) {
  std::map<std::string_view, Texts> all;
  for (auto language : Languages)
    all[language] = ReadTexts(fmt::format("{}/{}.txt", folder, language), complaints);

  std::set<std::string> keys;
  for (auto& [language, texts] : all)
    for (auto& [key, text] : texts) keys.insert(key);
  for (auto& key : keys) {
    // English has to stay first in Languages: the comparison below creates an empty English text
    // where there is none, and after that contains would no longer find it missing.
    for (auto language : Languages) {
      if (!all[language].contains(key))
        complaints.push_back(fmt::format("{}/{}.txt: {} is missing", folder, language, key));
      else if (Arguments(all[language][key]) != Arguments(all["Eng"][key]))
        complaints.push_back(
            fmt::format("{}/{}.txt: {} has other arguments than in English", folder, language, key));
    }
  }
  for (size_t row = 0; row < table.Count(); ++row) {
    auto english = Arguments(table.Text(row, *table.Column("Eng")));
    for (auto language : Languages) {
      auto text = table.Text(row, *table.Column(language));
      if (text.empty())
        complaints.push_back(table.Place(row, language) + "is empty");
      else if (Arguments(text) != english)
        complaints.push_back(table.Place(row, language) + "has other arguments than in English");
    }
  }
  // Holds each key that at least one language has, so that CheckNamedTexts doesn't tell again of
  // one that is missing in another.
  return keys;
}

void CheckNamedTexts(const std::string& folder, const std::set<std::string>& keys, const SourceTable& table,
                     Complaints& complaints) {
  for (auto& file : Files::List(folder, true)) {
    bool isLayout = file.ends_with(".template.json") || file.ends_with(".scene.json");
    if (!isLayout && file.find("/Scripts/") == file.npos) continue;
    auto text = Files::Read(folder + "/" + file).value();
    for (auto& key : isLayout ? KeysOfLayout(text) : SpeakersOfScript(text))
      if (!keys.contains(key) && !table.Has(table.KeyColumn(), key))
        complaints.push_back(fmt::format("{}/{}: there is no text {}", folder, file, key));
  }
}

}  // namespace Korvane

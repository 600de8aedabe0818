/*
 * Walks a script line by line, gathers the ">" lines below each line as its texts, and makes a row
 * of each speaking line that has one text per language. Other counts become complaints and give no
 * row.
 */
#include "script_lines.h"

#include <filesystem>

#include "engine/core/text.h"

namespace Korvane {

Value::List LinesOfScript(const std::string& file, std::string_view text, Complaints& complaints) {
  constexpr const char* languages[] = {"Eng", "Kor", "Jpn"};
  constexpr std::string_view speaking[] = {"say", "narrate", "aside", "place", "caption", "option"};
  auto name = std::filesystem::path(file).stem().string();
  auto lines = Split(text, '\n');
  Value::List rows;
  for (size_t at = 0; at < lines.size();) {
    auto line = Trim(lines[at]);
    size_t number = ++at;
    std::vector<std::string_view> words;
    for (; at < lines.size() && Trim(lines[at]).starts_with('>'); ++at)
      words.push_back(Trim(Trim(lines[at]).substr(1)));
    bool speaks = std::ranges::count(speaking, line.substr(0, line.find(' '))) > 0;
    // A line that doesn't speak wants 0 texts, so a stray ">" below it is reported too.
    if (size_t wanted = speaks ? std::size(languages) : 0; words.size() != wanted) {
      complaints.push_back(
          fmt::format("{}: line {} has {} texts in place of {}", file, number, words.size(), wanted));
    } else if (speaks) {
      auto& row = rows.emplace_back();
      row.Set("Key", fmt::format("{}_{}", name, number));
      for (size_t i = 0; i < wanted; ++i) row.Set(languages[i], words[i]);
    }
  }
  return rows;
}

}  // namespace Korvane

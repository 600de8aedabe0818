/*
 * Splits the names of settings into words at underscores, digits and changes of case, and builds
 * object names, readable titles and matching keys from them. Words that only name a kind of
 * element are dropped for titles and keys. Only ASCII letters and digits are told apart.
 */
#include "engine/templates/field_names.h"

#include <algorithm>
#include <vector>

#include "engine/core/text.h"

namespace engine {
namespace {

bool IsUpper(char letter) { return letter >= 'A' && letter <= 'Z'; }
bool IsLower(char letter) { return letter >= 'a' && letter <= 'z'; }
bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

// "_btn_TeamEdit2" → "btn", "Team", "Edit", "2"; "UIText" → "UI", "Text".
std::vector<std::string> WordsOf(std::string_view field) {
  std::vector<std::string> words;
  for (size_t i = 0; i < field.size(); ++i) {
    // Beyond either end an underscore is assumed, so the first letter opens a word and
    // words.back() exists.
    char letter = field[i], before = i > 0 ? field[i - 1] : '_',
         after = i + 1 < field.size() ? field[i + 1] : '_';
    if (letter == '_') continue;
    bool starts = before == '_' || IsDigit(letter) != IsDigit(before) ||
                  (IsUpper(letter) && (!IsUpper(before) || IsLower(after)));
    if (starts) words.emplace_back();
    words.back() += letter;
  }
  return words;
}

// Words that only say what kind of element it is.
bool NamesKind(const std::string& word) {
  // Compared with the word in lower case, so entries must be in lower case too.
  static constexpr std::string_view kinds[] = {"btn",    "button", "text",   "txt",   "label",
                                               "lbl",    "tmp",    "img",    "image", "obj",
                                               "object", "toggle", "slider", "ui",    "view"};
  return std::ranges::find(kinds, ToLower(word)) != std::end(kinds);
}

}  // namespace

std::string ObjectNameOf(std::string_view field) {
  // For an empty name or one of underscores alone the search gives npos, which substr would
  // reject; the limit makes the result empty.
  std::string name(field.substr(std::min(field.find_first_not_of('_'), field.size())));
  if (!name.empty() && IsLower(name[0])) name[0] = static_cast<char>(name[0] - 'a' + 'A');
  return name;
}

std::string ReadableNameOf(std::string_view field) {
  auto words = WordsOf(field);
  // Kinds go only if something else remains: "_closeButton" gives "Close", but "_button" gives
  // "Button".
  if (!std::ranges::all_of(words, NamesKind)) std::erase_if(words, NamesKind);
  std::string text;
  for (auto& word : words) text += (text.empty() ? "" : " ") + ObjectNameOf(word);
  return text;
}

// Words are joined without blanks: "_btn_TeamEdit2" gives "teamedit2".
std::string SubjectOf(std::string_view field) {
  std::string subject;
  for (auto& word : WordsOf(field))
    if (!NamesKind(word)) subject += ToLower(word);
  return subject;
}

}  // namespace engine

/*
 * Splits, trims and rewrites short texts and reads single values out of JSON-like cells. A value
 * is read from FromJsonToInt through FromJson to TakeJsonWord, which eats the caller's view word
 * by word. The functions that change a text work on their own copy, while Trim returns a view into
 * its argument, which must outlive it. The letter functions step over UTF-8 continuation bytes.
 */
#include "engine/core/text.h"

#include <charconv>
#include <optional>

namespace engine {

std::vector<std::string> Split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  if (text.empty()) return pieces;
  while (true) {
    auto end = text.find(separator);
    pieces.emplace_back(text.substr(0, end));
    if (end == text.npos) return pieces;
    // After a separator at the very end the rest is empty, and the next round adds it: "a;" gives
    // "a" and "".
    text.remove_prefix(end + 1);
  }
}

std::string GroupDigits(std::string number) {
  size_t first = number.starts_with('-') ? 1 : 0;
  // Goes from the right, so new commas don't shift the places still to come: "-1234567" gets them
  // at 5, then at 2, and "-123" gets none.
  for (size_t at = std::min(number.find('.'), number.size()); at > first + 3;) number.insert(at -= 3, ",");
  return number;
}
std::string GroupDigits(int64_t number) { return GroupDigits(std::to_string(number)); }

namespace {

// Takes the next key or value off the front of a cell: what stands in quotes, or a bare word.
std::optional<std::string_view> TakeJsonWord(std::string_view& rest) {
  auto start = rest.find_first_not_of(" \t\r\n{}:,");
  if (start == rest.npos) return std::nullopt;
  bool isQuoted = rest[start] == '"';
  rest.remove_prefix(start + (isQuoted ? 1 : 0));
  auto word = rest.substr(0, rest.find_first_of(isQuoted ? "\"" : "{}:,"));
  // Drops a closing quote but leaves the colon, which FromJson looks for.
  rest.remove_prefix(std::min(rest.size(), word.size() + (isQuoted ? 1 : 0)));
  return isQuoted ? word : Trim(word);
}

}  // namespace

NullableString FromJson(std::string_view text, std::string_view key) {
  while (auto word = TakeJsonWord(text)) {
    // A value may equal the key, so a colon must follow: in {"Type": "Count", "Count": 5} the
    // first Count has a comma behind it.
    if (*word != key || !Trim(text).starts_with(':')) continue;
    auto value = TakeJsonWord(text);
    return value ? NullableString(std::string(*value)) : nullptr;
  }
  return nullptr;
}

int FromJsonToInt(std::string_view text, std::string_view key) {
  auto value = FromJson(text, key);
  int number = 0;
  auto end = value.data() + value.size();
  auto [rest, error] = std::from_chars(value.data(), end, number);
  // Half-read numbers such as "5x", empty texts and overflow give 0.
  return error == std::errc() && rest == end ? number : 0;
}

std::string ToLower(std::string text) {
  for (auto& letter : text)
    if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
  return text;
}

std::string ToUpper(std::string text) {
  for (auto& letter : text)
    if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
  return text;
}

std::string_view Trim(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  auto first = text.find_first_not_of(blanks);
  if (first == text.npos) return {};
  return text.substr(first, text.find_last_not_of(blanks) - first + 1);
}

std::string ReplaceAll(std::string text, std::string_view part, std::string_view by) {
  // An empty part matches at every place, so the loop below would never end.
  if (part.empty()) throw std::invalid_argument("no part to replace");
  // Going on behind the inserted text keeps "a" → "aa" from matching itself forever.
  for (size_t at = 0; (at = text.find(part, at)) != text.npos; at += by.size())
    text.replace(at, part.size(), by);
  return text;
}

namespace {
bool ContinuesLetter(char c) { return (static_cast<unsigned char>(c) & 0xC0) == 0x80; }
}  // namespace

size_t NextLetter(std::string_view text, size_t place) {
  if (place < text.size()) ++place;
  while (place < text.size() && ContinuesLetter(text[place])) ++place;
  return std::min(place, text.size());
}

size_t PreviousLetter(std::string_view text, size_t place) {
  place = std::min(place, text.size());
  if (place > 0) --place;
  while (place > 0 && ContinuesLetter(text[place])) --place;
  return place;
}

int LetterCount(std::string_view text) {
  return static_cast<int>(std::ranges::count_if(text, [](char c) { return !ContinuesLetter(c); }));
}

}  // namespace engine

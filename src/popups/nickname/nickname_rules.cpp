/*
 * Measures, cleans and checks nicknames given as UTF-8. A name is cut into letters, and the same
 * letters are decoded into a wide string, so index i means the same letter in both. Cleaned relies
 * on that to carry regex matches back to the bytes.
 */
#include "popups/nickname/nickname_rules.h"

#include <regex>

#include "engine/core/text.h"
#include "master/text_masters.h"

namespace Korvane::NicknameRules {
namespace {

std::vector<std::string_view> LettersOf(std::string_view text) {
  std::vector<std::string_view> letters;
  for (size_t at = 0; at < text.size(); at += letters.back().size())
    letters.push_back(text.substr(at, NextLetter(text, at) - at));
  return letters;
}

std::wstring CodePointsOf(std::string_view text) {
  std::wstring points;
  for (auto letter : LettersOf(text)) {
    // The first of n bytes keeps its low 7 - n bits, and each later byte adds six. E2 80 8B gives
    // 2, then 0x80, then 0x200B.
    int point = letter[0] & (letter.size() == 1 ? 0xFF : 0x7F >> letter.size());
    for (char byte : letter.substr(1, 3)) point = point << 6 | (byte & 0x3F);
    points += static_cast<wchar_t>(point);
  }
  return points;
}

}  // namespace

int LengthOf(std::string_view name) {
  int length = 0;
  for (auto point : CodePointsOf(name)) length += point > 0xFFFF ? 2 : 1;
  return length;
}

bool HasGoodLength(std::string_view name) { return LengthOf(name) >= Shortest && LengthOf(name) <= Longest; }

std::string Cleaned(std::string_view name, std::string_view pattern) {
  auto letters = LettersOf(name);
  auto points = CodePointsOf(name);
  std::wregex unwanted(CodePointsOf(pattern));
  // Matched letters are blanked, not erased, so the positions of later matches stay valid.
  for (std::wsregex_iterator match(points.begin(), points.end(), unwanted), end; match != end; ++match)
    std::fill_n(letters.begin() + match->position(), match->length(), "");
  std::string cleaned;
  for (auto letter : letters) cleaned += letter;
  return cleaned;
}

bool HasBannedWord(const std::string& name) {
  // An empty entry has to be skipped: find would meet it at position 0 of any name and ban them
  // all.
  return std::ranges::any_of(BanNickNameMaster::GetList(), [lower = ToLower(name)](auto& row) {
    return !row->BanNickName.empty() && lower.find(ToLower(row->BanNickName)) != lower.npos;
  });
}

std::string Trimmed(std::string_view name) {
  constexpr std::string_view space = "\u200B";
  while (name.starts_with(space)) name.remove_prefix(space.size());
  while (name.ends_with(space)) name.remove_suffix(space.size());
  return std::string(name);
}

}  // namespace Korvane::NicknameRules

#pragma once

#include <string>
#include <string_view>

// What a player may call himself.
namespace Korvane::NicknameRules {

inline constexpr int Shortest = 2, Longest = 10;

// As the server counts: a letter outside the basic plane is two.
int LengthOf(std::string_view name);
bool HasGoodLength(std::string_view name);
// Without all that the pattern matches.
std::string Cleaned(std::string_view name, std::string_view pattern);
bool HasBannedWord(const std::string& name);
// Without the spaces of no width that stored names may have at their ends.
std::string Trimmed(std::string_view name);

}  // namespace Korvane::NicknameRules

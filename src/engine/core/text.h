#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/reflect/nullable_string.h"

namespace engine {

// "a;;b" → "a", "", "b"; an empty text → nothing.
std::vector<std::string> Split(std::string_view text, char separator);

// "-1234567.5" → "-1,234,567.5".
std::string GroupDigits(std::string number);
std::string GroupDigits(int64_t number);

// One value of a cell like {"Type": "Clear", "Count": 5}, which holds only texts and numbers. Null where the
// key is missing.
NullableString FromJson(std::string_view text, std::string_view key);
// 0 for what is no whole number.
int FromJsonToInt(std::string_view text, std::string_view key);

// Latin letters; others stay.
std::string ToLower(std::string text);
std::string ToUpper(std::string text);

// Without blanks and line breaks at its ends.
std::string_view Trim(std::string_view text);

// Every occurrence, from the left. Throws for an empty part.
std::string ReplaceAll(std::string text, std::string_view part, std::string_view by);

// Where the letter after or before a place ends or begins; some take several bytes.
size_t NextLetter(std::string_view text, size_t place);
size_t PreviousLetter(std::string_view text, size_t place);
int LetterCount(std::string_view text);

}  // namespace engine

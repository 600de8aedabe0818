/*
 * Splits the text of keys into words that point into the caller's text.
 */
#pragma once

#include <string_view>
#include <vector>

namespace engine {

// "0 0, 0.4 1.2 OutQuad" → {{"0", "0"}, {"0.4", "1.2", "OutQuad"}}.
std::vector<std::vector<std::string_view>> SplitKeys(std::string_view text);
// False unless the whole text is one number.
bool ReadNumber(std::string_view text, float& number);

}  // namespace engine

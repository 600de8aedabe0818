/*
 * Cuts text at commas and then at blanks, and reads single words as numbers.
 */
#include "engine/anim/key_text.h"

#include <charconv>

namespace engine {

std::vector<std::vector<std::string_view>> SplitKeys(std::string_view text) {
  std::vector<std::vector<std::string_view>> keys;
  while (!text.empty()) {
    auto key = text.substr(0, text.find(','));
    // One more for the comma, which the last key lacks. A comma at the very end adds no key, but
    // two in a row give one without words.
    text.remove_prefix(std::min(text.size(), key.size() + 1));
    auto& words = keys.emplace_back();
    while (true) {
      auto start = key.find_first_not_of(" \t\n");
      if (start == key.npos) break;
      key.remove_prefix(start);
      words.push_back(key.substr(0, key.find_first_of(" \t\n")));
      key.remove_prefix(words.back().size());
    }
  }
  return keys;
}

bool ReadNumber(std::string_view text, float& number) {
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  // The number must fill the whole word: "1.5x" fails, though number has been set to 1.5 by then.
  return error == std::errc() && end == text.data() + text.size();
}

}  // namespace engine

/*
 * Splits a list's text at semicolons and parses each entry as a whole number.
 */
#include "scenes/minigames/number_list.h"

#include <charconv>

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace Korvane {

int ReadListNumber(std::string_view entry) {
  int number = 0;
  auto [rest, error] = std::from_chars(entry.data(), entry.data() + entry.size(), number);
  // The whole entry must be used up: "12a" stops at the "a" and yields -1, as does a number too
  // large for int.
  if (error == std::errc() && rest == entry.data() + entry.size()) return number;
  engine::LogError("Not a number in a game's list : {}", entry);
  return -1;
}

std::vector<int> ReadNumberList(std::string_view text) {
  std::vector<int> numbers;
  for (auto& entry : engine::Split(text, ';'))
    if (!entry.empty()) numbers.push_back(ReadListNumber(entry));
  return numbers;
}

}  // namespace Korvane

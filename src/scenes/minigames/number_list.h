#pragma once

#include <string_view>
#include <vector>

namespace Korvane {

// The lists of the games' server: "3;17;5". Empty entries are dropped; what is no number is an error, and
// stands as -1, so that the others keep their places.
std::vector<int> ReadNumberList(std::string_view text);
int ReadListNumber(std::string_view entry);

}  // namespace Korvane

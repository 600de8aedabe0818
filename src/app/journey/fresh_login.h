#pragma once

#include <string>
#include <vector>

#include "framework/framework.h"

namespace Korvane {

// Whether the game has come into the lobby just now, where it reads most things anew.
enum class LobbyVisit { Past, JustNow };

// Logs in to the same account a second time, into memory of its own, and compares all that the two clients
// hold: "Shop.7002.Product.BoughtCount: 1 here, 0 after a login". It takes no frame, and the server forgets
// the second client's calls. Throws where such a login fails.
std::vector<std::string> DifferencesFromFreshLogin(LobbyVisit visit);

}  // namespace Korvane

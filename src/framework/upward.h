#pragma once

#include <functional>
#include <string>

#include "framework/framework.h"

namespace Tarsel {

// What the framework asks of the layers above it. They set these at start.

// The text of a key in the player's language; the key itself where there is none.
inline std::function<std::string(const std::string& key)> LocalizeText = [](const std::string& key) {
  return key;
};

// The text of a row of the global configuration table, or the fallback.
inline std::function<std::string(const std::string& id, const std::string& fallback)> GlobalConfigText =
    [](const std::string&, const std::string& fallback) { return fallback; };

}  // namespace Tarsel

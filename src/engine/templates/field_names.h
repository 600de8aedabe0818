#pragma once

#include <string>
#include <string_view>

namespace engine {

// What plain templates make of the names of settings.

// "_closeButton" → "CloseButton".
std::string ObjectNameOf(std::string_view field);
// For the player: "_closeButton" → "Close", "itemTimeLimit" → "Item Time Limit".
std::string ReadableNameOf(std::string_view field);
// What a control has in common with its label: "_yesText", "_btn_Yes" → "yes"; "_button" → "".
std::string SubjectOf(std::string_view field);

}  // namespace engine

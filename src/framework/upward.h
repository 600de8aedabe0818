#pragma once

#include <string>

#include "engine/core/subscription.h"
#include "framework/data/network/error.h"
#include "framework/hook.h"

namespace Tarsel {

// What the framework's lower half asks of what lies above it. Those set these at start.

// The text of a key in the player's language; the key itself where there is none.
inline Hook<std::string(const std::string& key)> LocalizeText{"LocalizeText",
                                                              [](const std::string& key) { return key; }};

// The text of a row of the global configuration table, or the fallback.
inline Hook<std::string(const std::string& id, const std::string& fallback)> GlobalConfigText{
    "GlobalConfigText", [](const std::string&, const std::string& fallback) { return fallback; }};

// Keeps the player from tapping for as long as the result lives.
inline Hook<ScopedSubscription()> BlockInput{"BlockInput", [] { return ScopedSubscription(); }};

// Shows the error popup of a failed request and waits until it is closed.
inline Hook<Task<>(Error)> ShowNetworkError{"ShowNetworkError",
                                            [](const Error&) { return Task<>::FromResult(); }};

// Tells the player that he has to log in anew, since only that shows what he has paid and got, and takes him there.
inline Hook<Task<>()> LogInAnew{"LogInAnew", [] { return Task<>::FromResult(); }};

// Tells the player that the server hasn't answered, and asks whether to send the call again. Else he goes to the title.
inline Hook<Task<bool>()> AskToRepeat{"AskToRepeat", [] { return Task<bool>::FromResult(false); }};

// Plays a sound effect by its name.
inline Hook<void(const std::string& name)> PlaySoundEffect{"PlaySoundEffect", [](const std::string&) {}};

// Starts the move to the lobby.
inline Hook<void()> MoveToLobby{"MoveToLobby", [] {}};

}  // namespace Tarsel

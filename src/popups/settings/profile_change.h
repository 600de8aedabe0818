#pragma once

namespace Korvane {

// What the player has changed in his profile that the lobby shows.
enum class ProfileChange { LobbyHero, Icon };

}  // namespace Korvane

#pragma once

namespace Korvane {

// Starts what runs by itself: adverts, and what the device asks of the game. Once, when the player's options
// and the assets can be read.
void StartServices();

}  // namespace Korvane

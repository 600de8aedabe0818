#pragma once

namespace Korvane {

// Sets the hooks by which lower layers ask texts, error dialogs and scene moves, and all that those layers
// set.
void ConnectCommonHooks();

}  // namespace Korvane

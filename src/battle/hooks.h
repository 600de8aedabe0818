#pragma once

namespace Korvane {

// Sets the hooks by which lower layers ask the running battle, and all that those layers set.
void ConnectBattleHooks();

}  // namespace Korvane

#pragma once

namespace Korvane {

// Sets the hooks by which lower layers ask popups, and all that those layers set.
void ConnectPopupHooks();

}  // namespace Korvane

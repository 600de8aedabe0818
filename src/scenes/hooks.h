#pragma once

namespace Korvane {

// Sets the hooks by which lower layers ask scenes, and all that those layers set.
void ConnectSceneHooks();

}  // namespace Korvane

#pragma once

namespace Korvane {

// Sets the hooks by which lower layers ask the services.
void ConnectCoreHooks();

}  // namespace Korvane

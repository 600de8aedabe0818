#pragma once

// The framework's classes use the engine's without a prefix, and the game's use both.
namespace engine {}
namespace Tarsel {
using namespace engine;
}
namespace Korvane {
using namespace engine;
using namespace Tarsel;
}  // namespace Korvane
namespace Scene {
using namespace engine;
using namespace Tarsel;
using namespace Korvane;
}  // namespace Scene
namespace Api {
using namespace engine;
using namespace Tarsel;
using namespace Korvane;
}  // namespace Api

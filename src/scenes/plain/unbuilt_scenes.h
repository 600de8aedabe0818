#pragma once

namespace Korvane {

// Gives each scene that has no presenter yet a page that says so, and leads back.
void StandInForUnbuiltScenes();

}  // namespace Korvane

#pragma once

#include <string>
#include <vector>

#include "framework/framework.h"

namespace Korvane {

// Texts, buttons and figures that lie on each other, leave the screen or are cut short, a sentence for each:
// those of the newest popup, or else of the scene.
std::vector<std::string> OverlapsOnScreen();

}  // namespace Korvane

#pragma once

#include <string>
#include <vector>

#include "framework/framework.h"

namespace Korvane {

// Texts, buttons and figures that lie on each other, leave the screen or are cut short, a sentence for each:
// those of the newest popup, or else of the scene.
std::vector<std::string> OverlapsOnScreen();
// Marks there that stick out of a scrolling content, so that no scrolling shows them whole.
std::vector<std::string> MarksCutOff();

}  // namespace Korvane

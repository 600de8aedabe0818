#pragma once

#include "ui/figures/character_spine_view.h"

namespace Korvane {

// A hero's figure in the interface, standing idly below `root` in place of what was there. Null without a root.
Task<Ptr<UICharacterSpineView>> LoadFigureAsync(Ptr<Object> root, std::string name);

}  // namespace Korvane

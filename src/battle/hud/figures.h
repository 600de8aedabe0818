#pragma once

#include "engine/figures/skeleton_graphic.h"
#include "framework/framework.h"

namespace Korvane {

// A hero's figure in the interface, standing idly below `root` in place of what was there. Null where there
// is none.
Task<Ptr<SkeletonGraphic>> LoadFigureAsync(Ptr<Object> root, std::string name);
// Does something once and goes back to standing.
void PlayOnce(SkeletonGraphic& figure, const std::string& animation);

}  // namespace Korvane

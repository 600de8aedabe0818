#pragma once

#include "app/journey/step.h"

namespace Korvane {

// Waits for a moment that chance names, such as the middle of a tag, and lets the world intrude: the player leaves for
// a blink or a night, or for some seconds the line is slow or gone, or the disk is full. Both are printed.
// Without such a moment in the next seconds nothing comes of it.
Task<> IntrudeAtBadMomentAsync(Step step);

// The same at this moment.
Task<> IntrudeAsync(Step step);

}  // namespace Korvane

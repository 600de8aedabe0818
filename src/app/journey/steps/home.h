#pragma once

#include "app/journey/step.h"

namespace Korvane {

// From the title or any screen to a lobby at rest, by what a player can do. The step fails where no way leads
// there in its time, or in two minutes if that is more.
Task<> GoHomeAsync(Step step);
// The same, only where the player hasn't come past the title.
Task<> LogInAsync(Step step);

}  // namespace Korvane

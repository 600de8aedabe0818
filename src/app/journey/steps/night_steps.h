#pragma once

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// The game lies in the background for so many hours.
Task<> BeAwayAsync(double hours);

}  // namespace Korvane

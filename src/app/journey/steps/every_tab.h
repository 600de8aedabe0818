#pragma once

#include <functional>

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// Calls `look` for each tab of the newest popup or else the scene, the present one first, with its number
// from 1. A locked tab is passed over, and one that leads away from the screen is the last.
Task<> LookAtEveryTabAsync(double secondsToMoveIn, std::function<Task<>(int number)> look);

}  // namespace Korvane

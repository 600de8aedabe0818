#pragma once

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// Reads the list of servers, and points calls and downloads at the one for this build. Throws where the list
// can't be had.
Task<> ReadServerListAsync();

}  // namespace Korvane

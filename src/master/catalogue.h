#pragma once

#include <span>

#include "framework/data/assets/master_table.h"

namespace Korvane {

// Every master table of the game, by name.
std::span<const MasterInfo> AllMasters();

}  // namespace Korvane

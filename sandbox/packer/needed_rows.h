#pragma once

#include "source_table.h"

namespace Korvane {

// Looks for what the game asks its tables for by name or by rule. They must be loadable.
void CheckNeededRows(Complaints& complaints);

}  // namespace Korvane

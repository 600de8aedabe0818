#pragma once

#include "source_table.h"

namespace Korvane {

// A room is of one kind in both tables that tell it. A floor's stage opens behind the one before it in the table, as
// the game has it, and shows the chief of its last room.
void CheckWorlds(const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

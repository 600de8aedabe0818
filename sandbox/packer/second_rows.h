#pragma once

#include "source_table.h"

namespace Korvane {

// Rows that the game would take for another one, or never come to, once there are several of a kind.
void CheckSecondRows(const std::string& resources, const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

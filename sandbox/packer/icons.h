#pragma once

#include "source_table.h"

namespace Korvane {

// Reads the sheet of icons, and names the items, equipment, skills and effects that it has no picture for.
void CheckIcons(const std::string& file, const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

#pragma once

#include "source_table.h"

namespace Korvane {

// Makes enemies as strong, and stages ask for as much battle power, as the file says: docs/tables.md. Without
// the file the tables stay as they are written.
void ApplyDifficulty(const std::string& file, SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

#pragma once

#include "source_table.h"

namespace Korvane {

// The trees, scripts and grounds that rows name are there, and a ground has a place for each monster of its
// room.
void CheckNamedFiles(const std::string& resources, const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

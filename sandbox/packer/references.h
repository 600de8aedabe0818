#pragma once

#include "source_table.h"

namespace Korvane {

// Looks after every cell that names something: a row of another table, a member of an enum, a text. `texts`
// are the keys that the shipped texts know besides the table of texts.
void CheckReferences(const SourceTables& tables, const std::set<std::string>& texts, Complaints& complaints);

// For the sample: each enemy has pictures and a name of his own, each relic can be had, and each room met.
void CheckSampleRows(const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

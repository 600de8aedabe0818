#pragma once

#include "source_table.h"

namespace Korvane {

// Names each kind of skill, effect, enemy or room that the game can play and no row asks for, and each row
// of a kind that the game does nothing with.
void CheckKindsInUse(const SourceTables& tables, Complaints& complaints);
// Names the rows whose parameters can't work for their kind.
void CheckParameters(const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

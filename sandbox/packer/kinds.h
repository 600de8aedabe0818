#pragma once

#include "source_table.h"

namespace Korvane {

// Names each row of a kind that the game does nothing with.
void CheckIdleKinds(const SourceTables& tables, Complaints& complaints);
// Names the rows whose parameters can't work for their kind.
void CheckParameters(const SourceTables& tables, Complaints& complaints);

// For the sample, which shows all that the game can do: names each kind of skill, effect, enemy or room without a row.
void CheckKindsInUse(const SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

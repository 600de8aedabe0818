#pragma once

#include "source_table.h"

namespace Korvane {

// The keys of the texts that are shipped with the game, one file for each language: "KEY = text" in each
// line. They, and those of the table of texts, must be there in every language, with the same {0}.
std::set<std::string> CheckTexts(const std::string& folder, const SourceTable& table, Complaints& complaints);

// Every "@KEY" in the layouts below the folder, and the name of whoever speaks in its scripts, is one of those, or
// of the table.
void CheckNamedTexts(const std::string& folder, const std::set<std::string>& keys, const SourceTable& table,
                     Complaints& complaints);

// A text of the table may show a figure from the row that acts, so that it stays true when that row changes:
// "{MissilePropertyMaster Sniper Param1 /10} % more damage". The row is named by its key, its SkillId or its
// Key; of several with that name the first one counts whose column isn't 0. A figure has no sign: the words around it
// say whether it is a loss.
void FillInFigures(SourceTables& tables, Complaints& complaints);

}  // namespace Korvane

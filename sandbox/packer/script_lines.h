#pragma once

#include "source_table.h"

namespace Korvane {

// The words of a story or lesson as rows of the table of lines: see docs/scripts.md.
Value::List LinesOfScript(const std::string& file, std::string_view text, Complaints& complaints);

}  // namespace Korvane

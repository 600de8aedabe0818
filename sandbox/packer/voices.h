#pragma once

#include "source_table.h"

namespace Korvane {

// Stand-ins for the heroes' voices: every line is a few notes, which each speaker sings in a way of his own.
// Returns the files by their paths, "Sound/Voice/jpn/Aster/Aster_Damaged.tune.json".
std::map<std::string, std::string> SingVoices(const std::string& source, Complaints& complaints);

}  // namespace Korvane

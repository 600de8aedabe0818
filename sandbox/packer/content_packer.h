#pragma once

#include <string>
#include <vector>

#include "sample_dates.h"

namespace Korvane {

// Packs the content folder into the output folder; main.cpp tells what it holds. Files that are current stay
// as they are. Returns what is wrong with the content: then nothing is written.
std::vector<std::string> PackContent(const std::string& content, const std::string& output,
                                     Tarsel::DateTime day = JourneyDay());

}  // namespace Korvane

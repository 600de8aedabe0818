#pragma once

#include "framework/data/util/date_time.h"

namespace Korvane {

// The day on which headless journeys are played.
inline Tarsel::DateTime JourneyDay() { return Tarsel::DateTime::Of(2026, 1, 5); }

// So that the sample events run on any day, a table may date them from the Monday of that day's week:
// "Monday+14d" and "Monday-7d" become dates. Any other text stays as it is.
std::string WithSampleDate(const std::string& cell, Tarsel::DateTime day);

}  // namespace Korvane

#pragma once

#include <string>

#include "framework/data/util/date_time.h"

namespace Korvane {

struct TimeUnits {
  bool Day = true, Hour = true, Minute = true, Second = true;
};

// "1d 3h": the largest unit that isn't 0 and those after it, so many in all. Where all units that may be
// shown are 0, it gives 0 seconds, or says that less than the smallest one is left.
std::string ToRemainingTimeString(TimeSpan left, TimeUnits shown = {}, int showMaxCount = 2);

}  // namespace Korvane

#pragma once

#include <functional>

#include "framework/data/util/date_time.h"

namespace Tarsel {

// Where it is set, DateTime::LocalNow asks this in place of the system: for runs that must repeat.
inline std::function<DateTime()> DeviceCalendar;

}  // namespace Tarsel

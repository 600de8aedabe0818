/*
 * Counts from the Monday of the given day's week.
 */
#include "sample_dates.h"

namespace Korvane {

std::string WithSampleDate(const std::string& cell, Tarsel::DateTime day) {
  int days = 0, length = 0;
  if (std::sscanf(cell.c_str(), "Monday%dd%n", &days, &length) != 1 || length != std::ssize(cell))
    return cell;
  // Sunday gives 6, Thursday 3, so on a Thursday "Monday+14d" adds 11 days.
  int sinceMonday = (static_cast<int>(day.DayOfWeek()) + 6) % 7;
  return day.Date().AddDays(days - sinceMonday).Format("yyyy-MM-dd HH:mm:ss");
}

}  // namespace Korvane

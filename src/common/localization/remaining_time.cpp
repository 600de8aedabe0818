/*
 * Splits a time into units from the largest down, passes the remainder on to the next one and
 * joins the counts with their localized names.
 */
#include "common/localization/remaining_time.h"

#include "common/localization/localize.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

std::string TextOf(std::string_view name) {
  return Localize::Get(fmt::format("SYSTEM_COMMON_TIMEREMAINING_TXT_{}", name));
}

}  // namespace

std::string ToRemainingTimeString(TimeSpan left, TimeUnits shown, int showMaxCount) {
  struct Unit {
    bool isShown;
    int64_t ticks;
    const char* name;
  };
  const Unit units[] = {{shown.Day, 24 * 3600 * TicksPerSecond, "DAY"},
                        {shown.Hour, 3600 * TicksPerSecond, "HOUR"},
                        {shown.Minute, 60 * TicksPerSecond, "MINUTE"},
                        {shown.Second, TicksPerSecond, "SECONDS"}};
  std::string text;
  int count = 0;
  // A time that has already passed counts as 0.
  int64_t rest = std::max<int64_t>(0, left.Ticks);
  for (auto& unit : units) {
    bool isLast = unit.ticks == TicksPerSecond;
    // Zeros are skipped only before the first unit written: 24 hours and 5 minutes give 1 day and
    // 0 hours. Seconds may start at 0, so that there is something to show.
    if (!unit.isShown || count >= showMaxCount || (count == 0 && !isLast && rest < unit.ticks)) continue;
    text += fmt::format("{}{}{}", count == 0 ? "" : " ", GroupDigits(rest / unit.ticks), TextOf(unit.name));
    rest %= unit.ticks;
    ++count;
  }
  if (count > 0) return text;
  if (shown.Hour && shown.Minute) return TextOf("LESSTHANMIN");
  return TextOf(shown.Hour ? "LESSTHANHOUR" : "LESSTHANDAY");
}

}  // namespace Korvane

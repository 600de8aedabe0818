#pragma once

#include "engine/core/loop.h"
#include "framework/data/util/date_time.h"

namespace Tarsel {

// Calendar sums. Seconds count from year 1, as the server's clock does; weeks begin on Monday, and the first
// one of a year holds 1 January.
struct TimeUtility {
  static DateTime FromUnixTime(int64_t seconds) { return {seconds * TicksPerSecond}; }
  static DateTime FromUnixTimeInCurrentTimeZone(int64_t seconds);
  // Takes the time for the device's own.
  static int64_t ToUnixTime(DateTime localTime);

  static bool IsRangeDateTime(DateTime target, DateTime from, DateTime to) {
    return from <= target && target <= to;
  }
  // Days that have begun since `init`, where a day begins at that hour.
  static int CalcElapsedDays(DateTime target, DateTime init, uint32_t dateChangeHour);
  // The end of the day that `target` lies in; a moment at the very end gives itself.
  static DateTime CalcNextDateChangeTime(DateTime target, uint32_t dateChangeHour);

  static DateTime GetStartOfWeek(DateTime current, DayOfWeek startOfWeek);
  static DateTime GetPreviousWeek(DateTime current) {
    return GetStartOfWeek(current.AddDays(-7), DayOfWeek::Monday);
  }
  static DateTime GetNextWeek(DateTime current, DayOfWeek startOfWeek) {
    return GetStartOfWeek(current.AddDays(7), startOfWeek);
  }
  static int GetWeekOfYear(DateTime current);
  static int GetMonthlyWeek(DateTime current);

  // What is left: days and hours, hours to seconds, or minutes and seconds. Nothing when the time is over.
  static std::string GetRemainTimeString(TimeSpan gap);
  static std::string GetRemainTimeString(DateTime to, DateTime current) {
    return GetRemainTimeString(to - current);
  }
  static std::string GetRemainTimeString(int remainSec) {
    return GetRemainTimeString(TimeSpan{remainSec * TicksPerSecond});
  }

  // Whole seconds that are left, at once and then every interval; completes below 0.
  static Stream<int> CreateCountDownObservable(double countTime, int intervalToSecond);
};

// Counts whole seconds down to 1 and completes one second later. While it runs it can begin anew.
class CountDownTimer {
 public:
  int Value() const { return _value; }
  Stream<int> OnCountDown() const { return _subject.AsStream(); }
  void StartBySeconds(int remainSeconds);
  void Dispose() { _running.Dispose(); }

 private:
  int _value = 0;
  Subject<int> _subject;
  ScopedSubscription _running;
};

}  // namespace Tarsel

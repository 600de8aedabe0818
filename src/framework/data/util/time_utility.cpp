/*
 * Converts between clock seconds and local time, finds day and week boundaries, and words or
 * counts down remaining time. The conversions share the device's current UTC offset, and the week
 * numbers share WeekOf. CountDownTimer maps timer ticks to seconds left and passes them to its
 * subscribers through one subject, which it keeps across restarts.
 */
#include "framework/data/util/time_utility.h"

#include <ctime>

#include "framework/data/util/text_format.h"

namespace Tarsel {
namespace {

TimeSpan OffsetFromUtc() {
  std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  // The offset in force now, daylight saving included.
  return {local.tm_gmtoff * TicksPerSecond};
}

int DaysAfterMonday(DateTime date) { return (static_cast<int>(date.DayOfWeek()) + 6) % 7; }

int WeekOf(DateTime date) {
  auto newYear = DateTime::Of(date.Year(), 1, 1);
  // Counting from the Monday on or before 1 January makes weeks change on Mondays: if the year
  // begins on a Wednesday, the 5th gives (4 + 2) / 7 + 1 = 1 and the 6th gives 2.
  return ((date.Date() - newYear).Days() + DaysAfterMonday(newYear)) / 7 + 1;
}

}  // namespace

DateTime TimeUtility::FromUnixTimeInCurrentTimeZone(int64_t seconds) {
  return FromUnixTime(seconds) + OffsetFromUtc();
}

int64_t TimeUtility::ToUnixTime(DateTime localTime) {
  return (localTime - OffsetFromUtc()).Ticks / TicksPerSecond;
}

int TimeUtility::CalcElapsedDays(DateTime target, DateTime init, uint32_t dateChangeHour) {
  // Both times are measured from the same hour, so their whole days change at that hour. With 5,
  // from 04:00 to 06:00 on one date counts as 1.
  auto base = DateTime::Of(1970, 1, 1, static_cast<int>(dateChangeHour));
  return (target - base).Days() - (init - base).Days();
}

DateTime TimeUtility::CalcNextDateChangeTime(DateTime target, uint32_t dateChangeHour) {
  auto change = target.Date().AddSeconds(dateChangeHour * 3600.0);
  // With 5, 04:00 gives 05:00 today and 06:00 gives 05:00 tomorrow.
  return target > change ? change.AddDays(1) : change;
}

DateTime TimeUtility::GetStartOfWeek(DateTime current, DayOfWeek startOfWeek) {
  // Adding 7 keeps the remainder from going negative: a difference of -1 means 6 days back.
  int past = (static_cast<int>(current.DayOfWeek()) - static_cast<int>(startOfWeek) + 7) % 7;
  return current.Date().AddDays(-past);
}

int TimeUtility::GetWeekOfYear(DateTime current) {
  return WeekOf(GetStartOfWeek(current, DayOfWeek::Monday));
}

int TimeUtility::GetMonthlyWeek(DateTime current) {
  return WeekOf(current) - WeekOf(DateTime::Of(current.Year(), current.Month(), 1)) + 1;
}

std::string TimeUtility::GetRemainTimeString(TimeSpan gap) {
  if (gap.Days() >= 1) return FormatText("{0}일{1}시간", {gap.Days(), gap.Hours()});
  if (gap.Hours() >= 1) return FormatText("{0}시간{1}분{2}초", {gap.Hours(), gap.Minutes(), gap.Seconds()});
  // Tests ticks rather than seconds, so that half a second still gives a text of zeros instead of
  // none.
  if (gap.Ticks > 0) return FormatText("{0}분{1}초", {gap.Minutes(), gap.Seconds()});
  return "";
}

Stream<int> TimeUtility::CreateCountDownObservable(double countTime, int intervalToSecond) {
  return Timer(0, intervalToSecond)
      .Map([countTime](int ticks) { return countTime - ticks; })
      .TakeWhile([](double left) { return static_cast<int>(left) >= 0 && left > -1; })
      .Map([](double left) { return static_cast<int>(left); });
}

void CountDownTimer::StartBySeconds(int remainSeconds) {
  // Lets Value() give the full count even before the first tick.
  _value = remainSeconds;
  _running = Timer(0, 1)
                 .Map([remainSeconds](int ticks) { return remainSeconds - ticks; })
                 .TakeWhile([](int left) { return left > 0; })
                 .Subscribe(
                     [this](int left) {
                       // Stored before publishing, so a subscriber that reads Value() sees the
                       // number it was just sent.
                       _value = left;
                       _subject.Publish(left);
                     },
                     [subject = _subject] { subject.Complete(); });
}

}  // namespace Tarsel

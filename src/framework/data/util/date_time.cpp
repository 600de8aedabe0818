/*
 * Computes calendar dates from a single count of ticks since 1 January of year 1, and formats and
 * parses them. Parts of a date are checked in TryOf, through which Of and both ways of parsing go.
 * ToDateTime tries the strictest reading first: a tick count, then fourteen digits, then free date
 * text. No time zone is kept; LocalNow adds the device's offset before it makes the value.
 */
#include "framework/data/util/date_time.h"

#include <charconv>
#include <chrono>
#include <ctime>

#include "framework/data/util/device_calendar.h"

namespace Tarsel {
namespace {

namespace chrono = std::chrono;

constexpr int64_t TicksPerDay = 86400 * TicksPerSecond;
// Smaller numbers are no tick counts.
constexpr int64_t LeastTicks = 100'000'000'000'000;
const chrono::sys_days FirstDay = chrono::year(1) / 1 / 1;

chrono::year_month_day CalendarDay(DateTime time) {
  return chrono::sys_days(FirstDay + chrono::days(time.Ticks / TicksPerDay));
}

std::optional<DateTime> TryOf(int year, int month, int day, int hour, int minute, int second) {
  auto date = chrono::year(year) / month / day;
  // ok() refuses days that the month doesn't have, such as 30 February.
  if (!date.ok() || year < 1 || year > 9999 || hour < 0 || hour > 23 || minute < 0 || minute > 59 ||
      second < 0 || second > 59)
    return std::nullopt;
  auto days = (chrono::sys_days(date) - FirstDay).count();
  // 06:07:08 is (6 * 60 + 7) * 60 + 8 = 22028 seconds.
  return DateTime{days * TicksPerDay + ((hour * 60 + minute) * 60 + second) * TicksPerSecond};
}

std::optional<int64_t> ToInt(std::string_view text) {
  int64_t value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The number has to fill the whole text: "12a" is refused, and so is an empty text.
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

// "yyyyMMddHHmmss" exactly.
std::optional<DateTime> FromDigits(std::string_view digits) {
  if (digits.size() != 14 || digits.find_first_not_of("0123456789") != digits.npos) return std::nullopt;
  auto part = [&](size_t start, size_t length) {
    return static_cast<int>(*ToInt(digits.substr(start, length)));
  };
  return TryOf(part(0, 4), part(4, 2), part(6, 2), part(8, 2), part(10, 2), part(12, 2));
}

// One run of the same letter in a pattern.
std::string Part(DateTime time, char letter, size_t length) {
  auto number = [&](int value) { return fmt::format("{:0{}}", value, length); };
  switch (letter) {
    case 'y':
      return length == 2 ? number(time.Year() % 100) : number(time.Year());
    case 'M':
      return number(time.Month());
    case 'd':
      // "ddd" gives three letters, such as "Wed", and a longer run the whole name.
      return length < 3 ? number(time.Day()) : EnumName(time.DayOfWeek()).substr(0, length == 3 ? 3 : 99);
    case 'H':
      return number(time.Hour());
    case 'h':
      // Hours of a twelve-hour clock: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 % 12 + 1 = 1.
      return number((time.Hour() + 11) % 12 + 1);
    case 'm':
      return number(time.Minute());
    case 's':
      return number(time.Second());
    case 't':
      return time.Hour() < 12 ? "AM" : "PM";
    case 'f':
      // The fraction is cut, not rounded: with 1234567 ticks over the second, "fff" shows 123.
      return fmt::format("{:07}", time.Ticks % TicksPerSecond).substr(0, length);
    default:
      // Separators such as "-", ":" and "T" come through here unchanged.
      return std::string(length, letter);
  }
}

}  // namespace

TimeSpan TimeSpan::FromSeconds(double seconds) { return {std::llround(seconds * TicksPerSecond)}; }

DateTime DateTime::Of(int year, int month, int day, int hour, int minute, int second) {
  auto time = TryOf(year, month, day, hour, minute, second);
  if (!time)
    throw std::out_of_range(
        fmt::format("no such moment: {}-{}-{} {}:{}:{}", year, month, day, hour, minute, second));
  return *time;
}

DateTime DateTime::LocalNow() {
  // A DeviceCalendar, where one is set, takes the place of the system's clock.
  if (DeviceCalendar) return DeviceCalendar();
  auto now = chrono::system_clock::now();
  auto seconds = chrono::system_clock::to_time_t(now);
  std::tm local{};
  localtime_r(&seconds, &local);
  // A tick is 100 nanoseconds. The offset added below is in seconds east of UTC.
  auto sinceEpoch = chrono::duration_cast<chrono::nanoseconds>(now.time_since_epoch()).count() / 100;
  return DateTime::Of(1970, 1, 1) + TimeSpan{sinceEpoch + local.tm_gmtoff * TicksPerSecond};
}

int DateTime::Year() const { return static_cast<int>(CalendarDay(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CalendarDay(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CalendarDay(*this).day())); }
Tarsel::DayOfWeek DateTime::DayOfWeek() const {
  return static_cast<Tarsel::DayOfWeek>((Ticks / TicksPerDay + 1) % 7);  // year 1 began on a Monday
}

std::string DateTime::Format(std::string_view pattern) const {
  std::string text;
  for (size_t i = 0; i < pattern.size();) {
    if (pattern[i] == '\'') {
      // A quote that is never closed takes in the rest of the pattern; i then lies past the end,
      // which stops the loop.
      auto end = std::min(pattern.find('\'', i + 1), pattern.size());
      text += pattern.substr(i + 1, end - i - 1);
      i = end + 1;
      continue;
    }
    auto end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
    text += Part(*this, pattern[i], end - i);
    i = end;
  }
  return text;
}

bool DateTime::Parse(std::string_view text, DateTime& result) {
  std::vector<std::string_view> numbers;
  // Collects the runs of digits, whatever stands between them: "2024-03-05T06:07:08.5" gives
  // seven, the last being the fraction.
  for (size_t i = 0; (i = text.find_first_of("0123456789", i)) != text.npos;) {
    auto end = std::min(text.find_first_not_of("0123456789", i), text.size());
    numbers.push_back(text.substr(i, end - i));
    i = end;
  }
  // Of letters, only those of "T", "Z", "AM" and "PM" may occur. A "Z" is accepted but shifts
  // nothing.
  if (numbers.size() < 3 || numbers.size() > 7 || text.find_first_not_of("0123456789-/.:TZAPM ") != text.npos)
    return false;
  auto part = [&](size_t index) {
    // Missing numbers count as 0, which suits a time that was left out. Those of five or more
    // digits do too, so such a year is refused by TryOf.
    return index < numbers.size() && numbers[index].size() < 5 ? static_cast<int>(*ToInt(numbers[index])) : 0;
  };
  bool yearFirst = numbers[0].size() == 4;
  int hour = part(3);
  // 12 AM becomes 0, 12 PM stays 12, and 1 PM becomes 13.
  if (text.ends_with("PM") || text.ends_with("AM")) hour = hour % 12 + (text.ends_with("PM") ? 12 : 0);
  auto time = yearFirst ? TryOf(part(0), part(1), part(2), hour, part(4), part(5))
                        : TryOf(part(2), part(0), part(1), hour, part(4), part(5));
  if (!time) return false;
  if (numbers.size() == 7) {
    std::string fraction(numbers[6].substr(0, 7));
    // Filled up to seven digits to be ticks: "5" becomes 5000000, half a second.
    fraction.resize(7, '0');
    time->Ticks += *ToInt(fraction);
  }
  // Written only on success. ToDateTime relies on this to return the default moment for text that
  // can't be read.
  result = *time;
  return true;
}

DateTime ToDateTime(std::string_view text) {
  // Fourteen digits are at most 99999999999999, just below LeastTicks, so a date like
  // 20240305060708 is never taken for ticks.
  if (auto number = ToInt(text); number && *number > LeastTicks) return {*number};
  std::string digits(text);
  // "2024-03-05 06:07:08" becomes "20240305060708". A text with a "T" keeps it, fails as digits
  // and goes on to Parse.
  std::erase_if(digits, [](char c) { return std::string_view(" -:/\\").find(c) != std::string_view::npos; });
  if (auto time = FromDigits(digits)) return *time;
  DateTime time;
  DateTime::Parse(text, time);
  return time;
}

DateTime ToDateTime(int64_t value) {
  return value > LeastTicks ? DateTime{value} : ToDateTime(std::string_view(std::to_string(value)));
}

}  // namespace Tarsel

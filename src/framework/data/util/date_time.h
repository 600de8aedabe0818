#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/reflect/enums.h"
#include "framework/framework.h"

namespace Tarsel {

ENUM(DayOfWeek, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday);

// Ticks of 100 nanoseconds, as the server counts them.
inline constexpr int64_t TicksPerSecond = 10'000'000;

struct TimeSpan {
  int64_t Ticks = 0;

  static TimeSpan FromSeconds(double seconds);
  static TimeSpan FromDays(double days) { return FromSeconds(days * 86400); }

  double TotalSeconds() const { return static_cast<double>(Ticks) / TicksPerSecond; }
  double TotalMinutes() const { return TotalSeconds() / 60; }
  double TotalHours() const { return TotalSeconds() / 3600; }
  double TotalDays() const { return TotalSeconds() / 86400; }
  // What a clock would show: whole days, then 0–23, 0–59, 0–59.
  int Days() const { return static_cast<int>(Ticks / (86400 * TicksPerSecond)); }
  int Hours() const { return static_cast<int>(Ticks / (3600 * TicksPerSecond) % 24); }
  int Minutes() const { return static_cast<int>(Ticks / (60 * TicksPerSecond) % 60); }
  int Seconds() const { return static_cast<int>(Ticks / TicksPerSecond % 60); }

  friend auto operator<=>(TimeSpan, TimeSpan) = default;
  friend TimeSpan operator+(TimeSpan a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
  friend TimeSpan operator-(TimeSpan a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
};

// A moment of the calendar without a time zone, counted from 1 January of year 1. The default is that first
// moment, which the game takes for "no date".
struct DateTime {
  int64_t Ticks = 0;

  static DateTime Of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0);
  // What the device's clock shows here.
  static DateTime LocalNow();

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const { return TimeOfDay().Hours(); }
  int Minute() const { return TimeOfDay().Minutes(); }
  int Second() const { return TimeOfDay().Seconds(); }
  Tarsel::DayOfWeek DayOfWeek() const;
  DateTime Date() const { return {Ticks - TimeOfDay().Ticks}; }
  TimeSpan TimeOfDay() const { return {Ticks % (86400 * TicksPerSecond)}; }

  DateTime AddSeconds(double seconds) const { return *this + TimeSpan::FromSeconds(seconds); }
  DateTime AddDays(double days) const { return *this + TimeSpan::FromDays(days); }

  // Patterns like "yyyy-MM-dd HH:mm:ss.fff"; "ddd" is the English day name; text in single quotes stays.
  std::string Format(std::string_view pattern) const;
  // As records hold it: "2024-03-05T06:07:08.1234567".
  std::string Format() const { return Format("yyyy-MM-ddTHH:mm:ss.fffffff"); }
  // Year, month, day or month, day, year, with or without a time after it.
  static bool Parse(std::string_view text, DateTime& result);

  friend auto operator<=>(DateTime, DateTime) = default;
  friend DateTime operator+(DateTime a, TimeSpan b) { return {a.Ticks + b.Ticks}; }
  friend DateTime operator-(DateTime a, TimeSpan b) { return {a.Ticks - b.Ticks}; }
  friend TimeSpan operator-(DateTime a, DateTime b) { return {a.Ticks - b.Ticks}; }
};

// The dates of tables and replies: a number above 10^14 is ticks; then fourteen digits with or without
// separators; then any date text. What can't be read is the first moment of year 1.
DateTime ToDateTime(std::string_view text);
DateTime ToDateTime(int64_t value);

}  // namespace Tarsel

/*
 * Keeps the server's time as a pair of readings, server ticks and steady clock, and adds the
 * steady time that has passed since. SetNow replaces the pair. The reply last noted by NoteReply
 * decides whether a remaining time counts from now or from when it was asked for.
 */
#include "framework/data/config/server_time.h"

#include "engine/core/loop.h"
#include "engine/reflect/json.h"
#include "framework/upward.h"

namespace Tarsel {
namespace {

// The server's time at a moment of the steady clock.
struct Mark {
  // Until the first SetNow the clock counts up from tick 0, so its dates lie in year 1.
  double steady = Time::Steady();
  int64_t ticks = 0;
};
Mark& TheMark() {
  static Mark mark;
  return mark;
}

struct LastReply {
  int64_t askedAt = 0;
  int frame = -1;
};
LastReply& TheLastReply() {
  static LastReply reply;
  return reply;
}

TimeSpan WorldResetTime() {
  auto text = GlobalConfigText("WorldResetTime", "");
  int hour, minute, second = 0;
  // Two numbers are enough: "5:30" leaves the seconds at 0 and gives 19800. An empty text matches
  // none and throws.
  if (std::sscanf(text.c_str(), "%d:%d:%d", &hour, &minute, &second) < 2)
    throw FormatError(fmt::format("WorldResetTime is no time of day: \"{}\"", text));
  return TimeSpan::FromSeconds((hour * 60 + minute) * 60 + second);
}

}  // namespace

int64_t ServerTime::Now() {
  auto& mark = TheMark();
  return mark.ticks + TimeSpan::FromSeconds(Time::Steady() - mark.steady).Ticks;
}

DateTime ServerTime::RemainTimeToNow(int64_t remainingTicks) {
  int64_t moment = HasSleptOverReply() ? TheLastReply().askedAt : Now();
  return ToDateTime(moment + std::min(remainingTicks, INT64_MAX - moment));  // some servers say "never" so
}

bool ServerTime::HasSleptOverReply() {
  constexpr int64_t longestCall = 60 * TicksPerSecond;  // of a device that is awake
  auto& reply = TheLastReply();
  return reply.frame == Time::FrameCount() && Now() - reply.askedAt > longestCall;
}

void ServerTime::NoteReply(int64_t askedAt) { TheLastReply() = {askedAt, Time::FrameCount()}; }

void ServerTime::SetNow(int64_t ticks) {
  // This needs the old mark, so it comes before the new one is set. Asked at 100 with Now() at
  // 130, a new time of 1000 moves it to 970.
  TheLastReply().askedAt += ticks - Now();  // which stays as long ago as it was
  TheMark() = {Time::Steady(), ticks};
}

DateTime ServerTime::ResetAfter(DateTime time) {
  auto reset = time.Date() + WorldResetTime();
  // With a reset at 05:00, 04:59 gives the same day's and 05:00 the next day's.
  return reset <= time ? reset.AddDays(1) : reset;
}

std::string ServerTime::DayOfWeekString() {
  static const std::map<std::string, std::array<std::string, 7>> names = {
      {"ko", {"일", "월", "화", "수", "목", "금", "토"}}, {"ja", {"日", "月", "火", "水", "木", "金", "土"}}};
  auto day = ServerResetDate();
  auto language = names.find(LocalizeText("DAY_COUNTRY_CODE").substr(0, 2));
  return language == names.end() ? day.Format("ddd") : language->second[static_cast<size_t>(day.DayOfWeek())];
}

}  // namespace Tarsel

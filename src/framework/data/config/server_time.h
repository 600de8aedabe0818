#pragma once

#include "framework/data/util/date_time.h"

namespace Tarsel {

// The game server's clock. The login sets it; then it runs on by itself, untouched by changes of the device's
// clock, and through the device's sleep.
class ServerTime {
 public:
  // Ticks.
  static int64_t Now();
  static void SetNow(int64_t ticks);
  // Seconds since year 1.
  static int64_t NowSec() { return Now() / TicksPerSecond; }
  static DateTime NowDateTime() { return ToDateTime(Now()); }
  static DateTime Today() { return NowDateTime().Date(); }

  // The next daily reset, always later than now.
  static DateTime ServerResetDate() { return ResetAfter(NowDateTime()); }
  static DayOfWeek ServerResetDayOfWeek() { return ServerResetDate().DayOfWeek(); }
  // Its short name in the player's language.
  static std::string DayOfWeekString();
  // The first daily reset after a moment. Throws where the game's settings name no time for it.
  static DateTime ResetAfter(DateTime time);

  // When a remaining time that the server gave runs out. It counts from now, or after a sleep from when the reply was
  // asked for.
  static DateTime RemainTimeToNow(int64_t remainingTicks);
  // The device slept while the reply that is read in this frame was on its way. The server may have answered before
  // that, or after it.
  static bool HasSleptOverReply();
  // For whoever reads a reply in this frame.
  static void NoteReply(int64_t askedAt);

  // When the lobby last refreshed its information; the first moment of year 1 before that.
  inline static DateTime EnterLobbyTime;
};

}  // namespace Tarsel

/*
 * Checks a server clock that is set once and then runs on with the real clock, together with the
 * dates and the daily reset derived from it. The fixture replaces the real clock and the
 * configuration lookup by its own members, so a test passes time by adding to _steady and moves
 * the reset through _resetTime.
 */
#include "framework/data/config/server_time.h"

#include <gtest/gtest.h>

#include "engine/core/loop.h"
#include "engine/reflect/json.h"
#include "framework/upward.h"

namespace Tarsel {
namespace {

class ServerTimeTest : public testing::Test {
 protected:
  ServerTimeTest() {
    Time::SetRealClock([this] { return _steady; });
    GlobalConfigText = [this](const std::string&, const std::string&) { return _resetTime; };
  }
  // Both hooks are global and capture this, so they have to be replaced before the fixture goes.
  ~ServerTimeTest() override {
    Time::SetRealClock(nullptr);
    GlobalConfigText = [](const std::string&, const std::string& fallback) { return fallback; };
  }
  void SetNow(DateTime time) { ServerTime::SetNow(time.Ticks); }

  double _steady = 1000;
  std::string _resetTime = "05:00:00";
};

TEST_F(ServerTimeTest, RunsOnFromWhatTheLoginSet) {
  auto start = DateTime::Of(2024, 3, 5, 23, 59, 0).Ticks + 5;
  ServerTime::SetNow(start);
  _steady += 59;
  EXPECT_EQ(ServerTime::Today(), DateTime::Of(2024, 3, 5));
  _steady += 31;
  // 59 and 31 seconds make 90, or 900'000'000 ticks, which leads from 23:59:00 to 00:00:30 of the
  // next day.
  EXPECT_EQ(ServerTime::Now(), start + 900'000'000);
  EXPECT_EQ(ServerTime::NowSec(), (start + 900'000'000) / 10'000'000);
  EXPECT_EQ(ServerTime::Today(), DateTime::Of(2024, 3, 6));
  EXPECT_EQ(ServerTime::RemainTimeToNow(0), ServerTime::NowDateTime());
  EXPECT_EQ(ServerTime::RemainTimeToNow(INT64_MAX).Ticks, INT64_MAX);
}

TEST_F(ServerTimeTest, TheResetIsAlwaysLaterThanNow) {
  SetNow(DateTime::Of(2024, 3, 5, 4, 59, 59));
  EXPECT_EQ(ServerTime::ServerResetDate(), DateTime::Of(2024, 3, 5, 5));
  // Now it is exactly 05:00, and the reset is already tomorrow's.
  _steady += 1;
  EXPECT_EQ(ServerTime::ServerResetDate(), DateTime::Of(2024, 3, 6, 5));
  // The clock still stands on Tuesday the 5th; the name is that of the next reset's day.
  EXPECT_EQ(ServerTime::DayOfWeekString(), "Wed");
  _resetTime = "";
  EXPECT_THROW(ServerTime::ServerResetDate(), FormatError);
}

}  // namespace
}  // namespace Tarsel

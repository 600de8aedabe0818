/*
 * Checks calendar arithmetic, formatting and lenient reading of DateTime, whose Ticks count steps
 * of 100 nanoseconds from the first midnight of year 1.
 */
#include "framework/data/util/date_time.h"

#include <gtest/gtest.h>

namespace Tarsel {
namespace {

TEST(DateTime, KnowsTheCalendar) {
  auto time = DateTime::Of(2024, 2, 29, 23, 59, 58);
  EXPECT_EQ(time.Ticks, 638448479980000000);
  EXPECT_EQ(time.DayOfWeek(), DayOfWeek::Thursday);
  EXPECT_EQ(time.AddSeconds(2), DateTime::Of(2024, 3, 1));
  EXPECT_EQ(DateTime().Format("yyyy-MM-dd HH:mm:ss"), "0001-01-01 00:00:00");
  EXPECT_EQ(DateTime().DayOfWeek(), DayOfWeek::Monday);
  // 1230000 ticks are 0.123 seconds, hence 58.123; the quoted 's' is copied as a letter, not
  // replaced by the seconds.
  EXPECT_EQ((time + TimeSpan{1230000}).Format("ddd d/M/yy h:mm tt 's' ss.fff"),
            "Thu 29/2/24 11:59 PM s 58.123");
  DateTime read;
  ASSERT_TRUE(DateTime::Parse((time + TimeSpan{1234567}).Format(), read));
  // The default format keeps seven decimals, so not a single tick is lost.
  EXPECT_EQ(read, time + TimeSpan{1234567});
}

TEST(DateTime, ReadsTheDatesOfTablesAndReplies) {
  const auto expected = DateTime::Of(2024, 3, 5, 6, 7, 8);
  for (auto* text : {"2024-03-05 06:07:08", "2024/03/05 06:07:08", "20240305060708", "2024\\03\\05 06:07:08",
                     "3/5/2024 6:07:08 AM", "2024-3-5 6:7:8", "638452156280000000"})
    EXPECT_EQ(ToDateTime(text), expected) << text;
  // Month 13, 30 February and a number beyond 64 bits give the default date instead of an
  // exception.
  for (auto* text :
       {"", "abc", "1234567890", "100000000000000", "20241305060708", "2024-02-30", "99999999999999999999"})
    EXPECT_EQ(ToDateTime(text), DateTime()) << text;
  EXPECT_EQ(ToDateTime(int64_t{20240305060708}), expected);
  // Above 100'000'000'000'000 a number is taken as ticks; the smaller one before it is read as the
  // digits of a date.
  EXPECT_EQ(ToDateTime(int64_t{100'000'000'000'001}).Ticks, 100'000'000'000'001);
}

}  // namespace
}  // namespace Tarsel

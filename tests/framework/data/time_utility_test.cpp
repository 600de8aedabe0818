/*
 * Checks texts for remaining time, day and week arithmetic, and two countdowns. The countdown
 * tests let time pass through Loop::Run and so use the engine fixture.
 */
#include "framework/data/util/time_utility.h"

#include "engine_test.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

TEST(TimeUtility, TellsWhatIsLeft) {
  // Zero and less give an empty text. From one day on, minutes and seconds are left out: 36 hours
  // are a day and 12 hours.
  for (auto [seconds, text] :
       {std::pair(59, "0분59초"), {0, ""}, {-5, ""}, {3600, "1시간0분0초"}, {36 * 3600, "1일12시간"}})
    EXPECT_EQ(TimeUtility::GetRemainTimeString(seconds), text);
}

TEST(TimeUtility, CountsDaysAndWeeks) {
  auto noon = DateTime::Of(2024, 3, 5, 12);  // a Tuesday
  // A time exactly on the change hour is its own next change.
  EXPECT_EQ(TimeUtility::CalcNextDateChangeTime(noon, 12), noon);
  EXPECT_EQ(TimeUtility::CalcNextDateChangeTime(noon, 5), DateTime::Of(2024, 3, 6, 5));
  // Days begin at 5 here, so 04:00 still belongs to the 4th and noon counts as one day later.
  EXPECT_EQ(TimeUtility::CalcElapsedDays(noon, DateTime::Of(2024, 3, 5, 4), 5), 1);
  EXPECT_EQ(TimeUtility::GetStartOfWeek(noon, DayOfWeek::Tuesday), noon.Date());
  EXPECT_EQ(TimeUtility::GetStartOfWeek(noon, DayOfWeek::Wednesday), DateTime::Of(2024, 2, 28));
  EXPECT_EQ(TimeUtility::GetWeekOfYear(noon), 10);
  // The 1st was a Friday, so Tuesday the 5th lies in the month's second calendar week.
  EXPECT_EQ(TimeUtility::GetMonthlyWeek(noon), 2);
  EXPECT_EQ(TimeUtility::FromUnixTimeInCurrentTimeZone(TimeUtility::ToUnixTime(noon)), noon);
}

class CountDownTest : public EngineTest {};

TEST_F(CountDownTest, ATimerBeginsAnewWhileItRuns) {
  CountDownTimer timer;
  std::vector<int> heard;
  bool completed = false;
  timer.OnCountDown().Subscribe([&](int left) { heard.push_back(left); }, [&] { completed = true; });
  timer.StartBySeconds(5);
  Loop::Run(1.5);
  // The first run has given 5 and 4; had it gone on beside the new one, its numbers would mix with
  // 3, 2, 1.
  timer.StartBySeconds(3);
  Loop::Run(2.9);
  EXPECT_THAT(heard, ElementsAre(5, 4, 3, 2, 1));
  EXPECT_FALSE(completed);
  Loop::Run(0.2);
  EXPECT_TRUE(completed);
}

TEST_F(CountDownTest, AStreamEndsBelowZero) {
  std::vector<int> heard;
  TimeUtility::CreateCountDownObservable(2.5, 1).Subscribe([&](int left) { heard.push_back(left); },
                                                           [&] { heard.push_back(-1); });
  Loop::Run(10);
  // 2.5, 1.5, 0.5 and -0.5 are cut to 2, 1, 0 and 0: the first value below zero is still sent,
  // then the stream ends.
  EXPECT_THAT(heard, ElementsAre(2, 1, 0, 0, -1));
}

}  // namespace
}  // namespace Tarsel

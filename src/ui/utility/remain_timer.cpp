/*
 * Works out the time left afresh from the server's clock at each tick, so late ticks add up to no
 * error, and reports either that time or the end.
 */
#include "ui/utility/remain_timer.h"

namespace Korvane {

REGISTER_COMPONENT(RemainTimer);

void RemainTimer::Set(DateTime remainDateTime, std::function<void(TimeSpan)> callBack) {
  _ticks.Dispose();
  auto left = remainDateTime - ServerTime::NowDateTime();
  if (left <= TimeSpan()) {
    _subject.Publish();
    return;
  }
  bool eachSecond = !callBack || left.TotalHours() < 1;
  auto tick = [this, remainDateTime, callBack = std::move(callBack)] {
    auto now = remainDateTime - ServerTime::NowDateTime();
    if (now <= TimeSpan())
      _subject.Publish();
    else if (callBack)
      callBack(now);
  };
  // With 1:30:20 left, the first tick comes after 20 seconds, at 1:30:00.
  auto ticks = eachSecond ? Interval(1, Clock::Unscaled) : Timer(left.Seconds(), 60, Clock::Unscaled);
  _ticks = ticks.Subscribe(tick).AddTo(*this);
  tick();
}

}  // namespace Korvane

/*
 * Counts recovered points once a second from a starting count and a server stamp, either one by
 * one or all at a set moment.
 */
#include "ui/recovery/recovery_timer.h"

#include "framework/data/config/server_time.h"

namespace Korvane {

void RecoveryTimer::UpdatePoint(int point, int64_t) {
  _lastPoint = point;
  CurrentPoint = point;
  // Who hears of a new point may let this timer go.
  _ticks = Interval(1, Clock::Unscaled).Subscribe([self = weak_from_this()] {
    if (auto alive = self.lock()) alive->CountProcess();
  });
  // Counts at once rather than a second later. The ticks must exist by now, since a full timer
  // disposes of them in this call.
  CountProcess();
}

void LimitedRecoveryTimer::UpdatePoint(int point, int64_t stampTime) {
  _startTime = Time::Steady() - static_cast<double>(ServerTime::NowSec() - stampTime);
  RecoveryTimer::UpdatePoint(point, stampTime);
}

void LimitedRecoveryTimer::CountProcess() {
  if (CurrentPoint >= _maxPoint || _secondsForPoint <= 0) {
    _remainTime.Publish(0);
    return Dispose();
  }
  // The small addition keeps a difference of 299.9999999 from being cut to 299.
  auto elapsed = static_cast<int64_t>(Time::Steady() - _startTime + 0.001);
  // With 700 seconds elapsed and 300 a point, 200 remain and two points are added.
  _remainTime.Publish(_secondsForPoint - elapsed % _secondsForPoint);
  CurrentPoint = static_cast<int>(std::clamp<int64_t>(_lastPoint + elapsed / _secondsForPoint, 0, _maxPoint));
}

void UnlimitedRecoveryTimer::CountProcess() {
  int64_t left = _targetTime - ServerTime::NowSec();
  if (left > 0)
    _remainTime.Publish(left);
  else if (CurrentPoint < _maxPoint)
    CurrentPoint = _maxPoint;
}

}  // namespace Korvane

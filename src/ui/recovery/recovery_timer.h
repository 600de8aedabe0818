#pragma once

#include "engine/core/loop.h"
#include "framework/framework.h"

namespace Korvane {

// Points that come back with time, as the player sees them between two words of the server.
class RecoveryTimer : public std::enable_shared_from_this<RecoveryTimer> {
 public:
  virtual ~RecoveryTimer() = default;

  Property<int> CurrentPoint;
  // To the next point; 0 when it is full.
  Stream<int64_t> OnRemainTimeSec() const { return _remainTime; }

  // Begins anew from so many points at that second of the server's clock.
  virtual void UpdatePoint(int point, int64_t stampTime);
  void Dispose() { _ticks.Dispose(); }

 protected:
  explicit RecoveryTimer(int maxPoint) : _maxPoint(maxPoint) {}
  virtual void CountProcess() = 0;

  int _maxPoint;
  int _lastPoint = 0;
  Subject<int64_t> _remainTime;

 private:
  ScopedSubscription _ticks;  // each second
};

// One point after the other; none where a point takes 0 seconds.
class LimitedRecoveryTimer final : public RecoveryTimer {
 public:
  LimitedRecoveryTimer(int maxPoint, int64_t secondsForPoint)
      : RecoveryTimer(maxPoint), _secondsForPoint(secondsForPoint) {}
  void UpdatePoint(int point, int64_t stampTime) override;

 private:
  void CountProcess() override;
  int64_t _secondsForPoint;
  double _startTime = 0;  // when it had `_lastPoint`, on the steady clock
};

// All at one moment of the server's clock.
class UnlimitedRecoveryTimer final : public RecoveryTimer {
 public:
  UnlimitedRecoveryTimer(int maxPoint, int64_t targetTime)
      : RecoveryTimer(maxPoint), _targetTime(targetTime) {}

 private:
  void CountProcess() override;
  int64_t _targetTime;
};

}  // namespace Korvane

#pragma once

#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Korvane {

// A stopwatch that shows seconds and hundredths.
class UITimer : public Component {
  COMPONENT(UITimer, Component)
  SETTINGS((Ptr<Label>, _timerSecondText), (Ptr<Label>, _timerMilliSecondText))
  OPERATIONS(StartTimer, StopTimer, RestartTimer, ResetTimer)
 public:
  static constexpr float MaxTimerTime = 9999;  // there it stops, at 0

  void StartTimer() {
    ResetTimer();
    RestartTimer();
  }
  void StopTimer() { _timerRunning = false; }
  void RestartTimer() { _timerRunning = true; }  // from the present time
  void ResetTimer() { _timePassed = 0; }

 protected:
  void OnFrame() override;

 private:
  bool _timerRunning = false;
  float _timePassed = 0;
};

}  // namespace Korvane

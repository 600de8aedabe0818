/*
 * Adds up frame times while it runs and writes them on two labels, either of which may be missing.
 */
#include "ui/utility/ui_timer.h"

#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(UITimer);

void UITimer::OnFrame() {
  if (!_timerRunning) return;
  _timePassed += Time::Delta();
  if (_timePassed >= MaxTimerTime) {
    // The labels are still written below, as 00 and 00.
    _timePassed = 0;
    _timerRunning = false;
  }
  int seconds = static_cast<int>(_timePassed);
  // 12.5 shows as 12 and 50.
  int hundredths = static_cast<int>((_timePassed - static_cast<float>(seconds)) * 100);
  if (_timerSecondText) _timerSecondText->text = fmt::format("{:02}", seconds);
  if (_timerMilliSecondText) _timerMilliSecondText->text = fmt::format("{:02}", hundredths);
}

}  // namespace Korvane

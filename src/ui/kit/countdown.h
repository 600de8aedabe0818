#pragma once

#include <functional>

#include "common/localization/remaining_time.h"
#include "engine/ui/label.h"

namespace Korvane::Ui {

struct CountdownStyle {
  std::string Key;       // of a text that takes the time as {0}; without one, the time alone
  std::string LeadKey;   // of a text that stands before that
  std::string EndedKey;  // of the text from the end on; without one, the label is emptied
  TimeUnits Units;
  std::function<std::string(TimeSpan left)> Format;  // in place of "1d 3h"
  std::function<void()> OnEnd;                       // once; not for an end that had passed already
};

// Shows the time left until a moment of the server's clock, for as long as the label lives. It replaces the
// label's last countdown.
//
//   Ui::Countdown(_timeLeft, ToDateTime(event.EndDate), {.EndedKey = "UI_EVENT_TIMER_CLOSE"});
void Countdown(const Ptr<Label>& label, DateTime end, CountdownStyle style = {});
void StopCountdown(const Ptr<Label>& label);

// "Ends in 3d 4h", as events say it.
void EventCountdown(const Ptr<Label>& label, DateTime end, std::function<void()> onEnd = {});

}  // namespace Korvane::Ui

/*
 * Writes the time left into a label once at the start and then every second, until the end has
 * come. The subscription sits in a component on the label itself, which is how a later call finds
 * and stops the one before it.
 */
#include "ui/kit/countdown.h"

#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "framework/data/config/server_time.h"
#include "ui/kit/parts.h"

namespace Korvane {
namespace {

class RunningCountdown : public Component {
  COMPONENT(RunningCountdown, Component)
 public:
  ScopedSubscription Ticks;
};
REGISTER_COMPONENT(RunningCountdown);

// False from the end on.
bool ShowTimeLeft(Label& label, DateTime end, const Ui::CountdownStyle& style) {
  auto left = end - ServerTime::NowDateTime();
  // The exact moment of the end already counts as ended.
  if (left <= TimeSpan()) {
    label.text = style.EndedKey.empty() ? "" : Localize::Get(style.EndedKey);
    return false;
  }
  auto text = style.Format ? style.Format(left) : ToRemainingTimeString(left, style.Units);
  if (!style.Key.empty()) text = Localize::Get(style.Key, {text});
  if (!style.LeadKey.empty()) text = fmt::format("{} {}", Trim(Localize::Get(style.LeadKey)), text);
  label.text = text;
  return true;
}

}  // namespace

void Ui::Countdown(const Ptr<Label>& label, DateTime end, CountdownStyle style) {
  // Comes before the check of the new end, so an old countdown can't write over the text of an end
  // that has passed.
  StopCountdown(label);
  if (!label || !ShowTimeLeft(*label, end, style)) return;
  auto tick = [label, end, style = std::move(style)] {
    if (ShowTimeLeft(*label, end, style)) return;
    // Copied first, as it lives in the closure that the subscription holds. Since the stop comes
    // before the call, the callback may start a new countdown on the same label.
    auto onEnd = style.OnEnd;
    StopCountdown(label);
    if (onEnd) onEnd();
  };
  label->GetOrAdd<RunningCountdown>().Ticks = Interval(1, Clock::Unscaled).Subscribe(tick).AddTo(*label);
}

void Ui::StopCountdown(const Ptr<Label>& label) {
  if (auto* running = label ? label->Get<RunningCountdown>() : nullptr) running->Ticks.Dispose();
}

void Ui::EventCountdown(const Ptr<Label>& label, DateTime end, std::function<void()> onEnd) {
  Countdown(label, end,
            {.Key = "UI_EVENT_TIMER_NUMBER",
             .LeadKey = "UI_EVENT_TIMER_DESC",
             .EndedKey = "UI_EVENT_TIMER_CLOSE",
             .Units = {.Second = false},
             .OnEnd = std::move(onEnd)});
}

}  // namespace Korvane

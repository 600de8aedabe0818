/*
 * Runs tap handlers one at a time. Bind keeps a guard and the current subscription in a component
 * on the button; each click goes through Guard::Run, which stays busy until the handler's task
 * ends.
 */
#include "common/presenter/taps.h"

#include "common/sound/sound_extension.h"
#include "engine/core/loop.h"

namespace Korvane {
namespace {

class TapHandler : public Component {
  COMPONENT(TapHandler, Component)
 public:
  tapping::Guard Guard;  // outlasts a new binding
  ScopedSubscription Clicks;
};
REGISTER_COMPONENT(TapHandler);

Task<> EndWithOwnerAsync(Ptr<Living> owner, Task<> task) {
  try {
    co_await task;
  } catch (const MissingObject&) {
    // The error is dropped only if the owner is gone; with a living owner it is a real failure.
    if (owner) throw;
  }
}

}  // namespace

void tapping::Guard::Run(Ptr<Living> owner, std::function<Task<>()> start) {
  // A local copy, since the handler may destroy the guard while it runs.
  auto isBusy = _isBusy;
  if (std::exchange(*isBusy, true)) return;
  // A lambda that is a coroutine needs its captures until it has ended.
  auto kept = std::make_shared<std::function<Task<>()>>(std::move(start));
  Task<> task;
  try {
    task = (*kept)();
    if (task) task = EndWithOwnerAsync(owner, std::move(task));
  } catch (...) {
    *isBusy = false;
    throw;
  }
  if (task)
    task.Then([isBusy, kept] { *isBusy = false; });
  else
    *isBusy = false;
}

void tapping::Bind(Button& button, Living& owner, std::function<Task<>()> start) {
  // The guard copied below shares its busy flag, so a button bound again during a task stays
  // blocked.
  auto& handler = button.GetOrAdd<TapHandler>();
  handler.Clicks =
      ButtonClickEventHelper::OnClickEvent(button, E_Se::Touch)
          .Subscribe([guard = handler.Guard, &owner, start]() mutable { guard.Run(&owner, start); })
          .AddTo(owner);
}

// Unscaled, so that it also ends while the game's time stands still.
Task<> OutlastDoubleTap() { co_await Delay(0.5, Clock::Unscaled); }

void IgnoreTaps(Button* button) {
  if (auto* handler = button ? button->Get<TapHandler>() : nullptr) handler->Clicks.Dispose();
}

}  // namespace Korvane

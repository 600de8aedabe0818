#pragma once

#include "engine/core/subscription.h"
#include "engine/core/task.h"
#include "framework/presentation/input/input_block_controller.h"

namespace Tarsel {
class IScreenFader;
}

// Whatever keeps the player from going on is held by a local variable, so that a failed request, an early
// return or a scene move gives it back. Dispose() ends one early; an input block has Release().
namespace Korvane {

// Runs the action however the scope is left. What it throws is logged.
template <class Action>
[[nodiscard]] ScopedSubscription Finally(Action action) {
  return Subscription::FromAction(std::move(action));
}

// No touch or back key counts. Requests and scene moves block by themselves; a popup can't be answered
// meanwhile.
[[nodiscard]] inline InputBlock HoldInput() { return InputBlockController::BlockWithUsing(); }

[[nodiscard]] ScopedSubscription HoldLoadingSign();

// Sets a flag, and clears it again. The flag is a member of the object whose coroutine holds it.
[[nodiscard]] ScopedSubscription HoldFlag(bool& flag);

// The back key does nothing in this scene or popup.
template <class Screen>
[[nodiscard]] ScopedSubscription HoldBackKey(Screen& screen) {
  screen.SetBackKeyLock(true);
  return Finally([held = Ptr<Screen>(screen)] {
    if (held) held->SetBackKeyLock(false);
  });
}

// Hides the screen while something changes behind it. One that isn't lifted goes at once at its scope's end.
//
//   auto cover = co_await Cover::LoadingAsync();
//   co_await SceneRequest<E_Scene::ScShop>().LoadAsync();
//   co_await cover.LiftAsync();
class [[nodiscard]] Cover {
 public:
  // These end when the screen is covered: plainly, or by the loading screen with its picture and tip.
  static Task<Cover> PlainAsync();
  static Task<Cover> LoadingAsync();

  Task<> LiftAsync();

 private:
  static Task<Cover> RaiseAsync(Ptr<IScreenFader> fader);

  Ptr<IScreenFader> _fader;  // null where the program has none
  std::shared_ptr<bool> _isUp = std::make_shared<bool>(true);
  ScopedSubscription _removal;
};

}  // namespace Korvane

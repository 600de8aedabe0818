#include "core/effects/wait_for_animator_transition.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace Korvane {

constexpr float longestWait = 7;  // seconds at the animator's speed

Task<> WaitForAnimatorTransition(Ptr<Animator> animator, int layer, bool isWaitSync,
                                 std::string triggerName) {
  if (!animator || !animator->IsActive()) co_return;
  float waited = 0;
  auto first = animator->CurrentState(layer);
  int state = first.FullNameHash;
  bool isPending = isWaitSync && animator->IsTriggerPending(triggerName);
  bool wasPending = isPending;
  float played = first.NormalizedTime;
  while (animator && animator->IsActive()) {
    if (waited > longestWait) {
      LogError("exception wait animator => {}", triggerName);
      co_return;
    }
    waited += Time::Delta() * animator->speed;
    auto now = animator->CurrentState(layer);
    if (isPending && !animator->IsTriggerPending(triggerName)) {
      // A trigger that is taken back, as by a stun, leaves the state playing on: nothing will follow.
      bool isPlayingOn = now.FullNameHash == state && now.NormalizedTime > 0 && now.NormalizedTime >= played;
      if (isPlayingOn && !animator->InTransition(layer)) co_return;
      isPending = false;
    }
    // What the trigger began was broken off, and the first state loops again.
    bool isBack = now.FullNameHash == state && now.Loops && !animator->InTransition(layer);
    if (isWaitSync && wasPending && !isPending && isBack) co_return;
    played = now.NormalizedTime;
    if (isWaitSync && now.FullNameHash != state && !animator->InTransition(layer)) {
      state = now.FullNameHash;
      isWaitSync = false;
    }
    if (!isWaitSync && (now.FullNameHash != state || now.NormalizedTime >= 1)) co_return;
    co_await NextFrame();
  }
}

}  // namespace Korvane

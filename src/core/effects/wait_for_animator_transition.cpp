#include "core/effects/wait_for_animator_transition.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace Korvane {

constexpr float longestWait = 7;  // seconds at the animator's speed

Task<> WaitForAnimatorTransition(Ptr<Animator> animator, int layer, bool isWaitSync,
                                 std::string triggerName) {
  float waited = 0;
  int state = animator && animator->IsActive() ? animator->CurrentState(layer).FullNameHash : 0;
  while (animator && animator->IsActive()) {
    if (waited > longestWait) {
      LogError("exception wait animator => {}", triggerName);
      co_return;
    }
    waited += Time::Delta() * animator->speed;
    auto now = animator->CurrentState(layer);
    if (isWaitSync && now.FullNameHash != state && !animator->InTransition(layer)) {
      state = now.FullNameHash;
      isWaitSync = false;
    }
    if (!isWaitSync && (now.FullNameHash != state || now.NormalizedTime >= 1)) co_return;
    co_await NextFrame();
  }
}

}  // namespace Korvane

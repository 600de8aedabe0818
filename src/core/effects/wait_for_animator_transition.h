#pragma once

#include "engine/anim/animator.h"
#include "framework/framework.h"

namespace Korvane {

// Waits until an animator's present state has played to its end or was left. Right after setting a trigger,
// and with `isWaitSync`, it first waits out the change to the state that the trigger leads to. Ends at once
// where the animator is hidden or the trigger is taken back, and after 7 seconds at the animator's speed.
Task<> WaitForAnimatorTransition(Ptr<Animator> animator, int layer, bool isWaitSync,
                                 std::string triggerName = {});

}  // namespace Korvane

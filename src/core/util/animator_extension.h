#pragma once

#include "engine/anim/animator.h"
#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// Waiting for an animator's states.
struct AnimatorExtension {
  // Sets the trigger and ends when the state that it leads to has been played.
  static Task<> PlayAnimation(Ptr<Animator> animator, std::string triggerName, std::string stateName,
                              int layerIndex = 0, bool ignoreTimeScale = false);
  // Until the state has been reached and its length has passed. Cancelled when the animator goes.
  static Task<> WaitAnimation(Ptr<Animator> animator, std::string stateName, int layerIndex = 0,
                              bool ignoreTimeScale = false);
  // In each of its clips, the first event that calls the function gets this text. Other animators that play
  // the same clips keep theirs.
  static void SetAnimationEventParam(Animator& animator, std::string_view functionName,
                                     const std::string& eventParam);
  static bool IsPlaying(Animator& animator) { return animator.CurrentState().NormalizedTime < 1; }
};

}  // namespace Korvane

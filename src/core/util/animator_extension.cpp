/*
 * Triggers animator states and waits for them by polling, and gives an animator its own copies of
 * clips when an event's text changes.
 */
#include "core/util/animator_extension.h"

#include "engine/core/errors.h"
#include "engine/core/loop.h"

namespace Korvane {

Task<> AnimatorExtension::PlayAnimation(Ptr<Animator> animator, std::string triggerName,
                                        std::string stateName, int layerIndex, bool ignoreTimeScale) {
  animator->SetTrigger(triggerName);
  return WaitAnimation(animator, std::move(stateName), layerIndex, ignoreTimeScale);
}

Task<> AnimatorExtension::WaitAnimation(Ptr<Animator> animator, std::string stateName, int layerIndex,
                                        bool ignoreTimeScale) {
  co_await Until([&] {
    // An animator that is gone can't reach the state any more, so an exception ends the wait.
    if (!animator) throw Cancelled();
    return animator->IsInState(stateName, layerIndex);
  });
  // Read only now, since before the state is reached this would be another state's length.
  auto length = animator->CurrentState(layerIndex).Length;
  co_await Delay(length, ignoreTimeScale ? Clock::Unscaled : Clock::Scaled);
}

void AnimatorExtension::SetAnimationEventParam(Animator& animator, std::string_view functionName,
                                               const std::string& eventParam) {
  auto graph = std::make_shared<AnimatorGraph>(animator.Graph());
  for (auto& slot : graph->Slots) {
    if (!slot.Clip || !slot.Clip->FindEvent(functionName)) continue;
    // Clips are held by shared pointer, so writing to the original would reach its other holders.
    slot.Clip = std::make_shared<Clip>(*slot.Clip);
    std::ranges::find(slot.Clip->Events, functionName, &AnimationEvent::Function)->Text = eventParam;
  }
  animator.SetGraph(std::move(graph));
}

}  // namespace Korvane

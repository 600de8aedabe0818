#pragma once

#include "core/util/animator_extension.h"
#include "data/enums/game_enums.h"
#include "engine/core/stream.h"

namespace Korvane {

// At the root of a scene's interface: plays how the whole of it comes and goes.
class CommonUIRootView : public Component {
  COMPONENT(CommonUIRootView, Component)
  SETTINGS((Ptr<engine::Animator>, _animator))
 public:
  Stream<Unit> OnFinishSceneInAnimation() const { return _subjectFinishSceneInAnimation; }
  // The scene-in has ended; without an animator it does so at once.
  bool HasComeIn() const { return _hasComeIn; }
  Ptr<engine::Animator> Animator() const { return _animator; }

  Task<> EnterAsync(E_UIViewAnimation aniIndex);
  Task<> LeaveAsync(E_UIViewAnimation aniIndex);

  void PlayAnimation(std::string id, bool value) { _animator->SetBool(id, value); }
  void PlayAnimation(std::string triggerName) { _animator->SetTrigger(triggerName); }
  Task<> PlayAnimation(std::string triggerName, std::string stateName, int layerIndex) {
    return AnimatorExtension::PlayAnimation(_animator, std::move(triggerName), std::move(stateName),
                                            layerIndex);
  }
  Task<> WaitAnimation(std::string stateName, int layerIndex) {
    return AnimatorExtension::WaitAnimation(_animator, std::move(stateName), layerIndex);
  }
  void RestartAnimation() { _animator->Rebind(); }

 private:
  Subject<Unit> _subjectFinishSceneInAnimation;
  bool _hasComeIn = false;
};

}  // namespace Korvane

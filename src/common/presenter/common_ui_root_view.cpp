/*
 * Plays a scene's entry and exit through an optional animator. The end of the entry sets a lasting
 * flag and publishes an event, so that latecomers can ask and others can wait.
 */
#include "common/presenter/common_ui_root_view.h"

#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(CommonUIRootView);

Task<> CommonUIRootView::EnterAsync(E_UIViewAnimation) {
  if (_animator) {
    _animator->SetTrigger("SceneIn");
    co_await NextFrame();  // the trigger acts with the next frame's animations
    co_await Until([this] { return !_animator || _animator->CurrentState().NormalizedTime >= 1; });
  }
  // Set before publishing, so that listeners already read it as true.
  _hasComeIn = true;
  _subjectFinishSceneInAnimation.Publish();
}

Task<> CommonUIRootView::LeaveAsync(E_UIViewAnimation) {
  if (_animator) co_await AnimatorExtension::PlayAnimation(_animator, "SceneOut", "Scene_FadeOut");
}

}  // namespace Korvane

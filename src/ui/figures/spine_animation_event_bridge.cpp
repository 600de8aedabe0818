/*
 * Plays on the figure, over and over, the animation whose name comes with an event of the clip.
 */
#include "ui/figures/spine_animation_event_bridge.h"

namespace Korvane {

REGISTER_COMPONENT(UISpineAnimationEventBridge);

void UISpineAnimationEventBridge::OnCreated() {
  _aniEventBridge->Host().SetActive(true);
  _aniEventBridge->OnEvent()
      .Subscribe([this](const std::string& name) { _spineView->SetAnimation(name, true); })
      .AddTo(*this);
}

}  // namespace Korvane

#pragma once

#include "ui/animation/ui_animation_event_bridge.h"
#include "ui/figures/character_spine_view.h"

namespace Korvane {

// Lets the events of a clip name the animation that a figure plays, on and on.
class UISpineAnimationEventBridge : public Component {
  COMPONENT(UISpineAnimationEventBridge, Component)
  SETTINGS((Ptr<UICharacterSpineView>, _spineView), (Ptr<UIAnimationEventBridge>, _aniEventBridge))
 protected:
  void OnCreated() override;
};

}  // namespace Korvane

#pragma once

#include "engine/ui/graphic_effects.h"
#include "framework/framework.h"

namespace Korvane {

// Brings the strengths of effects such as glows and greys to their targets.
class UIFXController : public Component {
 public:
  struct ListFilter {
    FIELDS((float, _listFinalVal, 1.0f), (Ptr<GraphicEffect>, _filter))
  };
  COMPONENT(UIFXController, Component)
  SETTINGS((bool, _awakeOn),                        // begins when it is shown
           (bool, _reverse), (float, _duration),    // seconds
           (bool, _useAll), (float, _allFinalVal),  // one target for all
           (std::vector<UIFXController::ListFilter>, _listFilter))
  OPERATIONS(UIFXForward, UIFXBackward)
 public:
  // Faster and faster to the target.
  void UIFXForward() { Start(Blend(false)).Forget(); }
  // From the targets evenly back to the strengths that the template gave.
  void UIFXBackward() { Start(Blend(true)).Forget(); }
  // One entry for each effect on its object and below.
  void SetList();

 protected:
  void OnActivated() override;

 private:
  Routine Blend(bool backward);

  std::vector<float> _resting;  // the strengths before the first blend, one for each entry
};

}  // namespace Korvane

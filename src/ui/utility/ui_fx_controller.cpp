#include "ui/utility/ui_fx_controller.h"

#include "engine/anim/number_property.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(UIFXController);

void UIFXController::OnActivated() {
  if (_awakeOn) _reverse ? UIFXBackward() : UIFXForward();
}

void UIFXController::SetList() {
  _listFilter.clear();
  for (auto* filter : Host().GetAllInChildren<GraphicEffect>(true)) _listFilter.push_back({1, filter});
}

Routine UIFXController::Blend(bool backward) {
  for (float blend = 0; blend <= _duration;) {
    blend += Time::Delta();
    float t = _duration > 0 ? std::min(1.0f, blend / _duration) : 1;
    for (auto& entry : _listFilter) {
      if (!entry._filter) continue;
      auto strength = NumberProperty::Find(entry._filter->Host(),
                                           std::string(entry._filter->GetClass().name) + ".strength");
      float target = _useAll ? _allFinalVal : entry._listFinalVal;
      float now = strength.Get();
      strength.Set(backward ? target + (now - target) * t : now + (target - now) * t);
    }
    co_await NextFrame();
  }
}

}  // namespace Korvane

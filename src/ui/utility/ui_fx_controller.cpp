/*
 * Blends the strengths of the listed effects frame by frame, reaching each through a property
 * named after its class. Both directions share one coroutine and the strengths noted at its first
 * run.
 */
#include "ui/utility/ui_fx_controller.h"

#include "engine/anim/number_property.h"
#include "engine/core/loop.h"

namespace Korvane {

REGISTER_COMPONENT(UIFXController);

namespace {

auto StrengthOf(GraphicEffect& effect) {
  return NumberProperty::Find(effect.Host(), std::string(effect.GetClass().name) + ".strength");
}

}  // namespace

void UIFXController::OnActivated() {
  if (_awakeOn) _reverse ? UIFXBackward() : UIFXForward();
}

void UIFXController::SetList() {
  _listFilter.clear();
  _resting.clear();
  for (auto* filter : Host().GetAllInChildren<GraphicEffect>(true)) _listFilter.push_back({1, filter});
}

Routine UIFXController::Blend(bool backward) {
  // Noted again only when the number of entries changes, so a later blend doesn't take
  // half-blended strengths for the resting ones.
  if (_resting.size() != _listFilter.size()) {
    _resting.clear();
    for (auto& entry : _listFilter) _resting.push_back(entry._filter ? StrengthOf(*entry._filter).Get() : 0);
  }
  for (float blend = 0; blend <= _duration;) {
    blend += Time::Delta();
    float t = _duration > 0 ? std::min(1.0f, blend / _duration) : 1;
    for (size_t i = 0; i < _resting.size(); ++i) {
      auto& entry = _listFilter[i];
      if (!entry._filter) continue;
      auto strength = StrengthOf(*entry._filter);
      float target = _useAll ? _allFinalVal : entry._listFinalVal;
      // Forward starts from the strength already reached: from 0 to 1, t of 0.5 and then 0.8 gives
      // 0.5 and then 0.9.
      strength.Set(backward ? std::lerp(target, _resting[i], t) : std::lerp(strength.Get(), target, t));
    }
    co_await NextFrame();
  }
}

}  // namespace Korvane

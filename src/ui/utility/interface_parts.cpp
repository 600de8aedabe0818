/*
 * Implements small interface components that work independently of each other: a label that
 * follows a slider, a particle effect at a new touch, and a filter that hands drags to an outer
 * list. The filter decides once, when a drag begins, and the later drag events follow that
 * decision until the end clears it.
 */
#include "ui/utility/interface_parts.h"

#include "engine/input/input.h"
#include "framework/data/util/text_format.h"
#include "userdata/state/game_data_manager.h"

namespace Korvane {

REGISTER_COMPONENT(UIRaycast);
REGISTER_COMPONENT(UISlider);
REGISTER_COMPONENT(UIAnimationEventBridge);
REGISTER_COMPONENT(UIInputBlock);
REGISTER_COMPONENT(UITouchEffect);
REGISTER_COMPONENT(FixScrollRect);

engine::Slider& UISlider::Slider() {
  // Looked up at first use, so callers need not wait for OnCreated. The object must have a slider
  // if none is set.
  if (!_slider) _slider = Get<engine::Slider>();
  return *_slider;
}

void UISlider::OnCreated() {
  if (!_text) return;
  Slider()
      .Values()
      .Subscribe([this](float value) {
        // The percentage takes the slider's value as a share of 1.
        _text->text =
            _isTextPercentage ? FormatText("{0:N0}%", {value * 100}) : FormatText("{0:F1}", {value});
      })
      .AddTo(*this);
}

void UITouchEffect::OnFrame() {
  auto& touches = Input::Touches();
  if (!_touchEffectParticleSystem || !GameDataManager::Instance().EnableTouchEffect || touches.empty())
    return;
  if (touches[0].phase != Touch::Phase::Began) return;
  _touchEffectParticleSystem->Host().SetPosition({touches[0].position, 0});
  // Stopped first, so that a quick second touch starts the effect anew.
  _touchEffectParticleSystem->Stop();
  _touchEffectParticleSystem->Play();
}

void FixScrollRect::OnDragPossible(const PointerEvent& event) {
  if (_mainScroll) _mainScroll->OnDragPossible(event);
}

void FixScrollRect::OnBeginDrag(const PointerEvent& event) {
  auto passed = event;
  auto way = glm::abs(event.delta);
  // With both axes set, each drag passes. With one, the movement along it must be the larger: a
  // delta of 8 by 3 passes for horizontal alone, and a tie does not.
  _isDrag = (_isApplyHorizontalAxis && (_isApplyVerticalAxis || way.x > way.y)) ||
            (_isApplyVerticalAxis && way.x < way.y);
  if (!_isApplyHorizontalAxis) passed.delta.x = 0;
  if (!_isApplyVerticalAxis) passed.delta.y = 0;
  if (_isDrag && _mainScroll) _mainScroll->OnBeginDrag(passed);
}

void FixScrollRect::OnDrag(const PointerEvent& event) {
  if (_isDrag && _mainScroll) _mainScroll->OnDrag(event);
}

void FixScrollRect::OnEndDrag(const PointerEvent& event) {
  // Clears the flag in the same step, so the outer list gets an end only for a drag whose
  // beginning it got.
  if (std::exchange(_isDrag, false) && _mainScroll) _mainScroll->OnEndDrag(event);
}

void FixScrollRect::OnWheel(const PointerEvent& event) {
  if (_mainScroll) _mainScroll->OnWheel(event);
}

}  // namespace Korvane

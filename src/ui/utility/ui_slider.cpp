/*
 * Keeps a label in step with a slider by subscribing to its values; without a label it subscribes
 * to nothing.
 */
#include "ui/utility/ui_slider.h"

#include "framework/data/util/text_format.h"

namespace Korvane {

REGISTER_COMPONENT(UISlider);

engine::Slider& UISlider::Slider() {
  // Found at the first use, which may come before OnCreated.
  if (!_slider) _slider = Get<engine::Slider>();
  return *_slider;
}

void UISlider::OnCreated() {
  if (!_text) return;
  Slider()
      .Values()
      .Subscribe([this](float value) {
        _text->text =
            _isTextPercentage ? FormatText("{0:N0}%", {value * 100}) : FormatText("{0:F1}", {value});
      })
      .AddTo(*this);
}

}  // namespace Korvane

/*
 * Runs a timer as an eased value that goes from 0 to the whole duration, and lets the image blink
 * once what is left is short enough.
 */
#include "ui/image/flicker_image.h"

namespace Korvane {

REGISTER_COMPONENT(FlickerImage);

void FlickerImage::OnCreated() {
  Initialize();
  _clock = Clock::Scaled;  // as what it counts down
  CurrentValue()
      .Subscribe([this](float value) {
        // With 10 seconds in all and 3 to blink, the value 7 leaves 3 and starts it. Later values
        // find the tween playing and don't begin it anew.
        float left = _easeDuration - value;
        if (left > 0 && left <= _flickerDuration && !_fadeTween.Playing()) Flicker();
      })
      .AddTo(*this);
}

void FlickerImage::Initialize() {
  if (!_image) _image = Get<Image>();
  _fadeTween.Kill();
}

void FlickerImage::Set(float totalDuration, float flickerDuration) {
  _fadeTween.Kill();
  if (_image) _image->SetAlpha(1);
  // 2 seconds of blinking in a total of 2 start at once, without waiting for the timer's value.
  if (flickerDuration >= totalDuration) {
    Flicker();
    SetTimer(totalDuration);
  } else {
    WaitAndFlicker(totalDuration, flickerDuration);
  }
}

void FlickerImage::WaitAndFlicker(float totalDuration, float flickerDuration) {
  SetTimer(totalDuration);
  _flickerDuration = std::max(_flickerDuration, flickerDuration);
}

void FlickerImage::Flicker() {
  if (!_image) return;
  _fadeTween.Kill();
  _fadeTween = Tween::To(
                   *_image, [image = _image] { return image->color.a; },
                   [image = _image](float alpha) { image->SetAlpha(alpha); }, 0, 0.25f)
                   .SetLoops(-1, LoopMode::BackAndForth);
}

void FlickerImage::SetTimer(float duration) {
  SetEaseDuration(duration);
  SetImmediateValue(0);
  SetValue(duration);
}

}  // namespace Korvane

/*
 * Captures the finished frame into an image, holds it over the screen at full alpha, then tweens
 * that alpha to zero and drops the picture. FadeIn has to come first, since it supplies the
 * picture that FadeOut dissolves.
 */
#include "framework/presentation/fader/capture_screen_fader.h"

#include "engine/core/loop.h"
#include "engine/draw/screen.h"

namespace Tarsel {

REGISTER_COMPONENT(CaptureScreenFader);

Task<> CaptureScreenFader::FadeIn(std::optional<float>) {
  _fadeTweener.Kill();
  // Transparent before the frame ends, so that an earlier picture doesn't get into the new one.
  _transitionEffect->alpha = 0;
  co_await EndOfFrame();
  if (!_rawImage) co_return;
  _rawImage->texture = Screen::Capture();
  _transitionEffect->Host().SetActive(true);
  _loadingIcon->SetActive(true);
  _transitionEffect->alpha = 1;
}

// One that is stopped ends quietly: the next fade has taken over.
Task<> CaptureScreenFader::FadeOut(std::optional<float> duration) {
  _loadingIcon->SetActive(false);
  auto tween =
      Tween::To(*_transitionEffect, &CanvasGroup::alpha, 0, duration.value_or(_defaultTransitionTime));
  _fadeTweener = tween;
  co_await tween;
  Hide();
}

void CaptureScreenFader::FadeInImmediate() {
  _fadeTweener.Kill();
  Hide();
}

void CaptureScreenFader::FadeOutImmediate() {
  _fadeTweener.Kill();
  FadeOut().Forget();
}

void CaptureScreenFader::Hide() {
  _rawImage->texture = nullptr;
  _transitionEffect->Host().SetActive(false);
  _loadingIcon->SetActive(false);
}

}  // namespace Tarsel

#pragma once

#include "engine/ui/raw_image.h"
#include "framework/presentation/fader/screen_fader.h"

namespace Tarsel {

// Freezes what is on the screen and lets it dissolve over what comes after it.
class CaptureScreenFader : public Component, public IScreenFader {
  COMPONENT(CaptureScreenFader, Component)
  SETTINGS((Ptr<CanvasGroup>, _transitionEffect), (Ptr<RawImage>, _rawImage), (Ptr<Object>, _loadingIcon))
 public:
  Task<> FadeIn(std::optional<float> duration = {}) override;  // takes as long as the picture
  Task<> FadeOut(std::optional<float> duration = {}) override;
  void FadeInImmediate() override;
  void FadeOutImmediate() override;

 private:
  static constexpr float _defaultTransitionTime = 0.2f;
  void Hide();
  Tween _fadeTweener;
};

}  // namespace Tarsel

#pragma once

#include "framework/presentation/widgets/ease_value_view.h"

namespace Korvane {

// Counts a time of the battle down and blinks towards its end.
class FlickerImage : public EaseValueViewBase {
  COMPONENT(FlickerImage, EaseValueViewBase)
  SETTINGS((Ptr<Image>, _image))  // without one, that on its own object
 public:
  void Initialize();
  // Begins anew, and blinks in the last `flickerDuration` seconds.
  void Set(float totalDuration, float flickerDuration);
  void WaitAndFlicker(float totalDuration, float flickerDuration);
  void Flicker();
  // Only the time: it blinks as it was told before.
  void SetTimer(float duration);

 protected:
  void OnCreated() override;

 private:
  Tween _fadeTween;
  float _flickerDuration = 0;  // the longest so far
};

}  // namespace Korvane

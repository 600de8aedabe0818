#pragma once

#include "engine/ui/image.h"
#include "framework/presentation/fader/screen_fader.h"
#include "ui/text/typewrite_text.h"

namespace Korvane {

// The loading screen: a picture and a tip, drawn by lot, which types itself out.
class LoadingScreenFader : public LoadingScreenFaderBase {
  COMPONENT(LoadingScreenFader, LoadingScreenFaderBase)
  SETTINGS((Ptr<CanvasGroup>, _rootCanvas), (Ptr<Image>, _character), (Ptr<Label>, _tip),
           (Ptr<TypewriteText>, _typewriteText))
 public:
  Task<> InitializeAsync() override;
  // At once, whatever duration is given.
  Task<> FadeIn(std::optional<float> duration = {}) override;
  Task<> FadeOut(std::optional<float> duration = {}) override;  // half a second
  void FadeInImmediate() override { Show(1); }
  void FadeOutImmediate() override { Show(0); }

 protected:
  void OnCreated() override;

 private:
  void Show(float alpha);
};

}  // namespace Korvane

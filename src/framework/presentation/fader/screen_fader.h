#pragma once

#include <optional>

#include "engine/anim/tween.h"
#include "engine/ui/canvas_group.h"
#include "framework/framework.h"

namespace Tarsel {

// Covers the screen while something changes behind it: fading in brings the cover up, fading out takes it
// away.
class IScreenFader {
 public:
  virtual ~IScreenFader() = default;
  virtual Task<> FadeIn(std::optional<float> duration = {}) = 0;
  virtual Task<> FadeOut(std::optional<float> duration = {}) = 0;
  virtual void FadeInImmediate() = 0;
  virtual void FadeOutImmediate() = 0;
};

// One that shows something, which is chosen anew each time.
class LoadingScreenFaderBase : public Component, public IScreenFader {
  COMPONENT_BASE(LoadingScreenFaderBase, Component)
 public:
  virtual Task<> InitializeAsync() = 0;
};

// A plain cover. Kept across scenes; the game's speed doesn't matter to it.
class ScreenFader : public Component, public IScreenFader {
  COMPONENT(ScreenFader, Component)
  SETTINGS((float, _defaultDuration, 0.2f), (Ptr<CanvasGroup>, _canvasGroup))
 public:
  Task<> FadeIn(std::optional<float> duration = {}) override { return Fade(1, duration); }
  Task<> FadeOut(std::optional<float> duration = {}) override { return Fade(0, duration); }
  void FadeInImmediate() override { FadeIn(0).Forget(); }
  void FadeOutImmediate() override { FadeOut(0).Forget(); }

 protected:
  void OnCreated() override;

 private:
  Task<> Fade(float alpha, std::optional<float> duration);
  Tween _fade;
};

}  // namespace Tarsel

#include "framework/presentation/fader/screen_fader.h"

#include "engine/object/scenes.h"

namespace Tarsel {

REGISTER_COMPONENT(ScreenFader);

void ScreenFader::OnCreated() { Scenes::KeepAcrossLoads(Host()); }

// A later fade takes over from where the earlier one is, and whoever awaits the earlier one goes on at once.
Task<> ScreenFader::Fade(float alpha, std::optional<float> duration) {
  _fade.Kill();
  auto& cover = _canvasGroup->Host();
  cover.SetActive(true);
  auto fade = Tween::To(*_canvasGroup, &CanvasGroup::alpha, alpha, duration.value_or(_defaultDuration));
  fade.SetClock(Clock::Unscaled);
  _fade = fade;
  try {
    co_await fade;
  } catch (const Cancelled&) {
    if (!_canvasGroup) throw;
    co_return;
  }
  _canvasGroup->Host().SetActive(alpha > 0);
}

}  // namespace Tarsel

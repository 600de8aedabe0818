#pragma once

#include "core/sound/sound_names.h"
#include "engine/core/stream.h"
#include "engine/ui/button.h"

namespace Korvane {

// The sound manager by the names of sounds.
struct SoundExtension {
  static void Play(E_Bgm bgm, bool isLoop = true, std::function<void()> onComplete = {}, bool isLink = false);
  static bool IsPlaying(E_Bgm bgm);
  static void Play(E_Se se, float volumeScale = 1, std::function<void()> onComplete = {});
  static bool IsPlaying(E_Se se);
  static bool IsLoadingOrPlaying(E_Se se);
  static void Stop(E_Se se);
};

// A button's clicks, with a sound from now on for as long as it lives.
struct ButtonClickEventHelper {
  static Stream<Unit> OnClickEvent(Button& button, E_Se se);
  // Gives `result` at each click.
  template <class T>
  static Stream<T> OnClickEvent(Button& button, T result, E_Se se) {
    return OnClickEvent(button, se).Map([result](Unit) { return result; });
  }
  // Ends with the next click.
  static Task<> OnClickWithSoundAsync(Ptr<Button> button, E_Se se);
};

}  // namespace Korvane

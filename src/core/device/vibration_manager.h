#pragma once

#include "engine/io/device.h"
#include "framework/framework.h"

namespace Korvane {

// The game's haptic feedback. Nothing is played while the player's option is off.
struct VibrationManager {
  // Applies the saved option.
  static void Initialize();
  static void Set(bool enable) { Device::SetHaptics(enable); }

  static void Play(Haptic preset) { Device::Vibrate(preset); }
  // Amplitude and frequency go from 0 to 1. Without a duration it is a short tap.
  static void Play(float amplitude, float frequency, float seconds = 0.05f) {
    Device::Vibrate(amplitude, frequency, seconds);
  }
};

}  // namespace Korvane

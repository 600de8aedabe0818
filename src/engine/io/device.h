#pragma once

#include <functional>
#include <string>

#include "engine/core/stream.h"
#include "engine/reflect/enums.h"

namespace engine {

// Whether the internet is there. Only Verified counts as reachable.
ENUM(Reachability, Offline, Pending, Error, Mismatch, Verified);
ENUM(Haptic, Selection, Success, Warning, Failure, LightImpact, MediumImpact, HeavyImpact, RigidImpact,
     SoftImpact);

// The services of the phone or computer beside screen, sound and files. What runs the program (a window, a
// phone's shell, a journey, a test) publishes the events and may take over the actions; without that an
// action is only logged.
struct Device {
  // The same for as long as the application's files are kept, also where one of them is damaged.
  static std::string Id();
  // As lasting, but for nobody to see: it proves that a call comes from this device.
  static std::string Secret();

  static Property<Reachability>& Reachable();
  static Subject<bool>& Pauses();  // true: into the background, false: back again
  static Subject<>& Quits();
  static Subject<>& LowMemory();

  static void SetClipboard(std::string text);
  static const std::string& Clipboard();
  // In the system's browser or mail program; nothing but http, https and mailto.
  static void OpenAddress(const std::string& address);

  static void SetHaptics(bool on);
  static void Vibrate(Haptic preset);
  static void Vibrate(float amplitude, float frequency, float seconds);

  struct Actions {
    std::function<void(const std::string& text)> setClipboard;
    std::function<void(const std::string& address)> openAddress;
    std::function<void(Haptic preset)> vibrate;
    std::function<void(float amplitude, float frequency, float seconds)> vibrateConstantly;
  };
  static Actions& TheActions();
};

}  // namespace engine

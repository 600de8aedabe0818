#pragma once

#include "framework/framework.h"

namespace Korvane {

// Asks the game server's address every few seconds for a sign of life, and tells Device::Reachable. Any answer
// counts. It rests while the application is in the background.
struct InternetWatch {
  static void Start();
  static void Stop();
};

}  // namespace Korvane

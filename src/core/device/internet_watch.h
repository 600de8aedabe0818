#pragma once

#include "framework/framework.h"

namespace Korvane {

// Asks the game server's address for a sign of life, and tells Device::Reachable. Any answer counts. It asks every few
// seconds while there is none, also after a lost call; else once half a minute has passed without one, and never in
// the background.
struct InternetWatch {
  static void Start();
  static void Stop();
};

}  // namespace Korvane

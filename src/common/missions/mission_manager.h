#pragma once

#include "framework/data/config/server_time.h"

namespace Korvane {

struct MissionManager {
  // To the next daily reset; never nothing.
  static TimeSpan GetRemainingTime() { return ServerTime::ServerResetDate() - ServerTime::NowDateTime(); }
};

}  // namespace Korvane

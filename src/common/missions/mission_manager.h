#pragma once

#include "framework/data/config/server_time.h"

namespace Korvane {

struct MissionManager {
  // The time until the next daily reset, always above zero.
  static TimeSpan GetRemainingTime() { return ServerTime::ServerResetDate() - ServerTime::NowDateTime(); }
  // Whether a daily reset has passed on the device's clock since the last call, also one before a restart.
  static bool UpdateTimestamp(DateTime now = DateTime::LocalNow());
};

}  // namespace Korvane

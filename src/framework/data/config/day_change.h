#pragma once

#include "framework/data/config/server_time.h"

namespace Tarsel {

// A daily reset has passed: what the server said then of offers, counts and events no longer holds.
inline bool HasDayChangedSince(DateTime time) {
  return ServerTime::ResetAfter(time) <= ServerTime::NowDateTime();
}

// Only the lobby begins the new day. False before the player has entered it.
inline bool HasDayChangedSinceLobby() {
  auto entered = ServerTime::EnterLobbyTime;
  return entered > DateTime() && HasDayChangedSince(entered);
}

}  // namespace Tarsel

#pragma once

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

struct ScLobbyUseCase {
  // Brings the client's copy of the account up to date, one request after the other. A request that fails
  // ends it; what was done before stays.
  static Task<> UpdateLobbyInfoAsync();
};

}  // namespace Korvane

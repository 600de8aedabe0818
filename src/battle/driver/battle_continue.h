#pragma once

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// After a defeat the player may go on, for gems or an advert.
struct BattleContinueUseCase {
  // False when he doesn't.
  static Task<bool> ContinueAsync();
};

}  // namespace Korvane

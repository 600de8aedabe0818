#pragma once

#include "engine/core/task.h"
#include "framework/framework.h"

namespace Korvane {

// A battle in whose middle the game was closed.
namespace BrokenRun {

// Where the device has such a run and the server still knows it, the player is asked whether to go on; if not,
// he gives it up. True when he leaves the scene.
Task<bool> OfferAsync();

}  // namespace BrokenRun
}  // namespace Korvane

#pragma once

#include "app/journey/step.h"

namespace Korvane {

// The step fails where the client's account is not the server's. Nothing is compared before the login, or
// while a lost reply or a change on the server has left the client behind.
Task<> CompareUnlessBehindAsync(Step step);

}  // namespace Korvane

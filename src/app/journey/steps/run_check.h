#pragma once

#include "app/journey/step.h"

namespace Korvane {

// Once for each fight, as it begins: fails where the client and the sandbox's server know different things of
// the run. What drifts apart is lost to the player sooner or later, such as a soul that brings no relic.
class RunCheck {
 public:
  Task<> LookAsync(Step step);

 private:
  int _room = 0;  // the last one
};

}  // namespace Korvane

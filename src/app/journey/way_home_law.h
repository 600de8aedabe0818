#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/core/subscription.h"

namespace Korvane {

// Watches a journey: wherever the player comes to rest, "Back" leads to another screen and in the end to the
// lobby, and the menus are those of the screen.
class WayHomeLaw {
 public:
  // Names a breach once for each screen.
  explicit WayHomeLaw(std::function<void(std::string_view)> onBreach);

 private:
  void Watch();

  std::function<void(std::string_view)> _onBreach;
  int _restingFrames = 0;
  std::string _lastBreach;
  ScopedSubscription _watching;
};

}  // namespace Korvane

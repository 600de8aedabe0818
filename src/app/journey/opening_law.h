#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "engine/core/subscription.h"

namespace Korvane {

// Watches a journey: nothing of a scene is seen before it opens, however long it takes to fill.
class OpeningLaw {
 public:
  // Names a breach once for each scene.
  explicit OpeningLaw(std::function<void(std::string_view)> onBreach);

 private:
  void Watch();

  std::function<void(std::string_view)> _onBreach;
  std::set<std::string> _breaches;
  ScopedSubscription _watching;
};

}  // namespace Korvane

#pragma once

#include <map>
#include <set>
#include <string>

#include "framework/framework.h"

namespace Korvane {

class BattleManager;

// Finds what a fight leaves behind: marks on the ground and on bodies, bars and numbers, a hidden interface,
// slow time.
class FightTraces {
 public:
  // As the fight begins.
  void Remember(const BattleManager& battle);
  // Every frame after it. Names what has been there for a while; empty for nothing.
  std::string Find(const BattleManager& battle);

 private:
  // The object that shows it, and which use of that object it is: effects come from pools.
  using Trace = std::pair<int, int>;

  std::set<int> _before;  // the ids of the objects that were seen
  std::map<Trace, double> _since;
  int _frames = 0;
};

}  // namespace Korvane

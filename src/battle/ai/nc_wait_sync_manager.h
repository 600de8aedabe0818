#pragma once

#include <map>
#include <string>

#include "framework/framework.h"

namespace Korvane {

// Barriers by which the enemies of a room act together: each waits until all members of its group have come,
// and then all go on.
class NcWaitSyncManager {
 public:
  void Register(const std::string& key) { ++_entities[key].Max; }
  void Unregister(const std::string& key);
  // Returns the number of the gathering that he joins.
  int Wait(const std::string& key);
  // One that has come is stopped, or dies.
  void Leave(const std::string& key, int gathering);
  // Whether those of that gathering may go on: also later, when the first of them gather again. So may all for a
  // key that nobody has registered.
  bool IsSyncComplete(const std::string& key, int gathering);

 private:
  struct Entity {
    int Max = 0;        // members
    int Current = 0;    // that have come
    int Gathering = 0;  // its number
  };
  std::map<std::string, Entity> _entities;
};

}  // namespace Korvane

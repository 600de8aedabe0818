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
  void Wait(const std::string& key);
  // One that has come is stopped, or dies.
  void Leave(const std::string& key);
  // Also for a key that nobody has registered.
  bool IsSyncComplete(const std::string& key) const;
  // One goes on. After the last one all can gather again.
  void SyncConfirm(const std::string& key);

 private:
  struct Entity {
    int Max = 0;      // members
    int Current = 0;  // that have come
    int Stamp = 0;    // that have gone on
  };
  std::map<std::string, Entity> _entities;
};

}  // namespace Korvane

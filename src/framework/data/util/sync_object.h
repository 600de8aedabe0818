#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/subscription.h"
#include "engine/core/task.h"
#include "framework/framework.h"

namespace Tarsel {

// Named sections that code can hold across waits:
//
//   if (co_await _sync.WaitUnlock(name)) co_return;  // somebody has just shown it
//   ScopedSubscription lock = _sync.Lock(name);
class SyncObject {
 public:
  // Busy until it is disposed. Where several hold the same name, it is free after the last of them.
  Subscription Lock(const std::string& name);
  // False at once where the name is free; else true when it has become free.
  Task<bool> WaitUnlock(std::string name);

 private:
  std::shared_ptr<std::map<std::string, int>> _locks = std::make_shared<std::map<std::string, int>>();
};

}  // namespace Tarsel

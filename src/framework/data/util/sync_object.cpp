/*
 * Counts the holders of each name in a shared map; a name whose count falls to zero is erased,
 * which lets its waiters go on.
 */
#include "framework/data/util/sync_object.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"

namespace Tarsel {

Subscription SyncObject::Lock(const std::string& name) {
  if (++(*_locks)[name] > 1) LogError("Lock object already exists. name={}", name);
  // Holds the map rather than this object, so a lock may outlive its SyncObject.
  return Subscription::FromAction([locks = _locks, name] {
    if (--locks->at(name) == 0) locks->erase(name);
  });
}

Task<bool> SyncObject::WaitUnlock(std::string name) {
  auto locks = _locks;
  if (!locks->contains(name)) co_return false;
  co_await Until([&] { return !locks->contains(name); });
  co_return true;
}

}  // namespace Tarsel

#include "core/device/memory_manager.h"

#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/io/device.h"

namespace Korvane {

void MemoryManager::Initialize() {
  static engine::ScopedSubscription lowMemory = engine::Device::LowMemory().Subscribe([] { OnLowMemory(); });
}

// Assets are freed with their last user; the heap that they leave behind goes back to the system here.
void MemoryManager::OnLowMemory() {
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

}  // namespace Korvane

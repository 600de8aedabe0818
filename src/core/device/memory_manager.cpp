#include "core/device/memory_manager.h"

#include <cstdlib>
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/core/recently_used.h"
#include "engine/draw/texture.h"
#include "engine/io/device.h"
#include "engine/sound/sound_clip.h"

namespace Korvane {

void MemoryManager::Initialize() {
  static engine::ScopedSubscription lowMemory = engine::Device::LowMemory().Subscribe([] { OnLowMemory(); });
}

// Other assets are freed with their last user; the heap that they leave behind goes back to the system here.
void MemoryManager::OnLowMemory() {
  engine::Texture::Kept().Clear();
  engine::SoundClip::Kept().Clear();
#ifdef __GLIBC__
  malloc_trim(0);
#endif
}

}  // namespace Korvane

/*
 * Answers whether the network is verified, and starts the memory and vibration managers and then
 * the adverts, with the rewarded format alone.
 */
#include "core/services.h"

#include "core/ads/ad_manager.h"
#include "core/app.h"
#include "core/device/memory_manager.h"
#include "core/device/vibration_manager.h"
#include "engine/io/device.h"

namespace Korvane {

bool App::IsNetVerified() { return Device::Reachable().Value() == Reachability::Verified; }

void StartServices() {
  MemoryManager::Initialize();
  VibrationManager::Initialize();
  AdManager::Instance().Initialize({AdFormat::Rewarded});
}

}  // namespace Korvane

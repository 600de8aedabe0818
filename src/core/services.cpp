#include "core/services.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "core/ads/ad_manager.h"
#include "core/app.h"
#include "engine/io/device.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

bool App::IsNetVerified() { return Device::Reachable().Value() == Reachability::Verified; }

void StartServices() {
  Device::SetHaptics(OptionSaveData::Instance().IsVibration);
#ifdef __GLIBC__
  // Assets go with their last user; what they leave behind goes back to the system.
  static ScopedSubscription lowMemory = Device::LowMemory().Subscribe([] { malloc_trim(0); });
#endif
  AdManager::Instance().Initialize({AdFormat::Rewarded});
}

}  // namespace Korvane

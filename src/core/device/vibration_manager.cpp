/*
 * Carries the player's saved vibration option over to the device's haptics.
 */
#include "core/device/vibration_manager.h"

#include "userdata/option/option_save_data.h"

namespace Korvane {

void VibrationManager::Initialize() { Set(OptionSaveData::Instance().IsVibration); }

}  // namespace Korvane

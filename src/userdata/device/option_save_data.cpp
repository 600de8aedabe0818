/*
 * Hands out the shared settings, first stamping and saving a record of another version.
 */
#include "userdata/device/option_save_data.h"

namespace Korvane {

OptionSaveData& OptionSaveData::Instance() {
  auto& options = HeldRecord<OptionSaveData>();
  if (options.CurrentVersion != Version) {
    options.CurrentVersion = Version;
    options.Save();
  }
  return options;
}

}  // namespace Korvane

#include "userdata/option/option_save_data.h"

namespace Korvane {

OptionSaveData& OptionSaveData::Instance() {
  auto& options = HeldSaveData::Instance();
  if (options.CurrentVersion != Version) {  // no older form needs a conversion yet
    options.CurrentVersion = Version;
    options.Save();
  }
  return options;
}

}  // namespace Korvane

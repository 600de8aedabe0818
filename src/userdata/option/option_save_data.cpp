#include "userdata/option/option_save_data.h"

namespace Korvane {

OptionSaveData& OptionSaveData::Instance() {
  static OptionSaveData instance;
  static bool isLoaded = false;
  static bool wasSaved = false;
  bool exists = IsExist();
  if (isLoaded && (exists || !wasSaved)) {
    wasSaved = exists;
    return instance;
  }
  instance = Load();
  isLoaded = true;
  wasSaved = exists;
  if (instance.CurrentVersion != Version) {  // no older form needs a conversion yet
    instance.CurrentVersion = Version;
    instance.Save();
  }
  return instance;
}

}  // namespace Korvane

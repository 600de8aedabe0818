/*
 * Hands out the shared settings, bringing them up to the current version first if their number
 * differs.
 */
#include "userdata/option/option_save_data.h"

namespace Korvane {

OptionSaveData& OptionSaveData::Instance() {
  auto& options = HeldSaveData::Instance();
  if (options.CurrentVersion != Version) options = VersionResolve(options);
  return options;
}

OptionSaveData OptionSaveData::VersionResolve(OptionSaveData data, std::vector<Resolver> resolvers) {
  // A record at version 2 skips steps 1 and 2 and takes step 3.
  std::erase_if(resolvers, [&](auto& step) { return step.Ver <= data.CurrentVersion; });
  std::ranges::sort(resolvers, {}, &Resolver::Ver);
  for (auto& step : resolvers) {
    LogInfo("Option Version Resolve : {}", step.Ver);
    data = step.Execute(std::move(data));
  }
  data.CurrentVersion = Version;
  data.Save();
  return data;
}

}  // namespace Korvane

#pragma once

#include "framework/data/assets/master_base.h"

namespace Korvane {

// Named configuration value.
struct GlobalConfigMaster : MasterBase<std::string, GlobalConfigMaster> {
  FIELDS((int, id), (NullableString, Key), (NullableString, TeamType), (NullableString, ValueString),
         (int, ValueInt), (float, ValueFloat))
};

}  // namespace Korvane

#pragma once

#include <functional>

#include "engine/core/task.h"
#include "userdata/option/option_save_data.h"

namespace Korvane {

// Asks the sign-in service to tie the account to a provider, or to untie it: true when it has done so. A
// phone's shell sets this; without one the device itself agrees.
inline std::function<Task<bool>(LinkingType provider, bool isLinking)> ChangeAccountLink =
    [](LinkingType, bool) { return Task<bool>::FromResult(true); };

}  // namespace Korvane

#pragma once

#include "engine/core/shared.h"
#include "framework/framework.h"

namespace Tarsel {

// A shared, read-only row of a master table, or null. It stays valid when its table is dropped.
template <class T>
using Row = Shared<const T>;

}  // namespace Tarsel

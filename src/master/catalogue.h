#pragma once

#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

struct MasterInfo {
  std::string_view name;  // of the record class, and of its file
  const Type& (*type)();
  bool keysAreText;
};

// Every master table of the game, by name.
std::span<const MasterInfo> AllMasters();

}  // namespace Korvane

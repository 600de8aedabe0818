#pragma once

#include <memory>

#include "engine/reflect/type.h"
#include "framework/framework.h"

namespace Korvane {

struct MasterInfo {
  std::string_view name;  // of the record class, and of its file
  const Type& (*type)();
  bool keysAreText;
  std::shared_ptr<void> (*makeRow)();
  size_t (*countRows)();  // loads the table
};

// Every master table of the game, by name.
std::span<const MasterInfo> AllMasters();

}  // namespace Korvane

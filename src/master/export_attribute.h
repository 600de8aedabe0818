#pragma once

#include <string_view>

namespace Korvane {

// A mark for a record class: the side of the game that its table is for, "Common", "Client" or "Sever".
//
//   static constexpr ExportAttribute Export{"Client"};
struct ExportAttribute {
  const std::string_view ContractName;
};

}  // namespace Korvane

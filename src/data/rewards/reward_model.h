#pragma once

#include "data/enums/common_enums.h"

namespace Korvane {

// One line of a list of rewards, such as the contents of a package.
struct RewardModel {
  E_ItemType Type{};
  int Id = 0;       // of the item, the equipment or the hero
  int64_t Uid = 0;  // of a held one
  int Count = 0;    // or the level of a hero or a piece of equipment
  int TotalCount = 0;
  std::vector<int64_t> ValueArray;
};

}  // namespace Korvane

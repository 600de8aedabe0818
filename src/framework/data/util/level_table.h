#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "framework/framework.h"

namespace Tarsel {

// Turns experience into a level and the way to the next one.
class LevelTable {
 public:
  struct Table {
    uint32_t Level = 0;
    uint32_t TotalExp = 0;  // with which the level is reached
  };

  // Sorted by experience. Throws for an empty one.
  explicit LevelTable(std::vector<Table> table);

  uint32_t MaxLevel() const { return _table.back().Level; }
  uint32_t MaxExp() const { return _table.back().TotalExp; }
  // Level and progress from 0 to 1.
  std::pair<uint32_t, float> Calculate(uint64_t current) const;

 private:
  std::vector<Table> _table;
};

}  // namespace Tarsel

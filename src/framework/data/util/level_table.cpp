/*
 * Finds a level by looking for the first row whose experience is not yet reached; the level is one
 * below that row's.
 */
#include "framework/data/util/level_table.h"

#include <algorithm>
#include <stdexcept>

namespace Tarsel {

LevelTable::LevelTable(std::vector<Table> table) : _table(std::move(table)) {
  if (_table.empty()) throw std::invalid_argument("a level table without levels");
}

std::pair<uint32_t, float> LevelTable::Calculate(uint64_t current) const {
  // Past this return the last row matches at the latest, so `next` can be dereferenced.
  if (current >= MaxExp()) return {MaxLevel(), 1.0f};
  auto next = std::find_if(_table.begin(), _table.end(), [&](auto& row) { return current < row.TotalExp; });
  uint32_t previous = next == _table.begin() ? 0 : std::prev(next)->TotalExp;
  auto done = static_cast<float>(static_cast<double>(current - previous));
  // With rows (1, 0), (2, 100), (3, 300), 150 gives level 2 and 50 / 200 = 0.25.
  return {next->Level - 1, done / static_cast<float>(next->TotalExp - previous)};
}

}  // namespace Tarsel

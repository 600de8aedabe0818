#pragma once

#include <array>
#include <bitset>

#include "data/packets/lobby_packets.h"

namespace Korvane {

ENUM(BoardRewardState, None, CanReceive, Received, NotEnough);

// A game of bingo with its lists read. Cells are counted from 0 here, row by row; the server counts from 1.
struct BingoGamePacketData {
  static constexpr size_t CellCount = 25;
  using Cells = std::bitset<CellCount>;

  BingoGamePacketData() = default;
  // Cells that the board doesn't have are an error, and left out.
  explicit BingoGamePacketData(const BingoGamePacket& packet);

  // The cell that the server's number names. A number that the board doesn't have is an error.
  static std::optional<size_t> CellOf(int number);
  // The rows, columns and diagonals that are open from end to end.
  static std::vector<Cells> CompleteLines(Cells opened);

  // A pick opens two cells.
  int Picks() const { return static_cast<int>(TileOpened.count()) / 2; }
  // The reward at `index` is due for index + 1 lines.
  BoardRewardState StateOfLineReward(size_t index) const;
  bool HasLineReward() const;

  std::array<int, CellCount> TileRewards{};  // reward groups, as are LineRewards
  std::vector<int> LineRewards;
  Cells TileOpened;
  int LinesBingo = 0;
  size_t LineRewardsReceived = 0;  // a count: they are claimed in their order
};

}  // namespace Korvane

/*
 * Turns the server's bingo packet, whose lists are text, into arrays and bit sets, and works out
 * lines and reward states from them. The constructor sends each opened number through CellOf,
 * which shifts it to a 0-based cell. The reward states compare an index with LinesBingo and
 * LineRewardsReceived.
 */
#include "scenes/minigames/bingo_game.h"

#include "engine/core/log.h"
#include "scenes/minigames/number_list.h"

namespace Korvane {

BingoGamePacketData::BingoGamePacketData(const BingoGamePacket& packet)
    : LineRewards(ReadNumberList(packet.LineRewards)),
      LinesBingo(packet.LinesBingo),
      LineRewardsReceived(ReadNumberList(packet.LineRewardsReceived).size()) {
  auto rewards = ReadNumberList(packet.TileRewards);
  if (rewards.size() < CellCount) LogError("The bingo board has rewards for only {} cells", rewards.size());
  // A short list is filled up with 0 and a long one is cut, so the copy fits the array exactly.
  rewards.resize(CellCount);
  std::ranges::copy(rewards, TileRewards.begin());
  for (int number : ReadNumberList(packet.TileOpened))
    if (auto cell = CellOf(number)) TileOpened.set(*cell);
}

std::optional<size_t> BingoGamePacketData::CellOf(int number) {
  if (number >= 1 && number <= static_cast<int>(CellCount)) return static_cast<size_t>(number - 1);
  LogError("The bingo board has no cell {}", number);
  return std::nullopt;
}

// Each line is a first cell and a step: row 1 is 5 to 9 by 1, column 1 is 1 to 21 by 5. The
// diagonals start at 0 with step 6 and at 4 with step 4.
std::vector<BingoGamePacketData::Cells> BingoGamePacketData::CompleteLines(Cells opened) {
  constexpr size_t Side = 5;
  std::vector<Cells> lines;
  auto test = [&](size_t first, size_t step) {
    Cells line;
    for (size_t i = 0; i < Side; ++i) line.set(first + i * step);
    if ((opened & line) == line) lines.push_back(line);
  };
  for (size_t i = 0; i < Side; ++i) {
    test(i * Side, 1);
    test(i, Side);
  }
  test(0, Side + 1);
  test(Side - 1, Side - 1);
  return lines;
}

// With 3 lines and 1 reward received, index 0 is Received, 1 and 2 are CanReceive, and 3 is
// NotEnough.
BoardRewardState BingoGamePacketData::StateOfLineReward(size_t index) const {
  if (static_cast<int>(index) >= LinesBingo) return BoardRewardState::NotEnough;
  return index < LineRewardsReceived ? BoardRewardState::Received : BoardRewardState::CanReceive;
}

bool BingoGamePacketData::HasLineReward() const {
  return LineRewardsReceived < LineRewards.size() && static_cast<int>(LineRewardsReceived) < LinesBingo;
}

}  // namespace Korvane

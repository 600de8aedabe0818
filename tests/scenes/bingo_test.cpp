/*
 * Checks which sets of opened tiles count as finished lines on a board of five by five, numbered
 * row by row from 1.
 */
#include <gtest/gtest.h>

#include "scenes/minigames/bingo_game.h"

namespace Korvane {
namespace {

TEST(BingoTest, OnlyRowsColumnsAndTheTwoDiagonalsAreLines) {
  struct Case {
    const char* opened;
    size_t lines;
  };
  const Case cases[] = {
      {"", 0},
      {"21;22;23;24;25", 1},
      {"5;10;15;20;25", 1},
      {"1;7;13;19;25", 1},
      {"5;9;13;17;21", 1},
      {"2;3;4;5;6", 0},    // runs over the row's end
      {"1;5;9;13;17", 0},  // every fourth, from the wrong corner
      {"1;7;13;19;25;5;9;17;21;11;12;14;15;3;8;18;23", 4},
  };
  // The last case finishes both diagonals, the row from 11 to 15 and the column from 3 to 23.
  for (auto& [opened, lines] : cases) {
    BingoGamePacketData game(BingoGamePacket{
        .TileRewards = "1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1;1", .TileOpened = opened});
    EXPECT_EQ(BingoGamePacketData::CompleteLines(game.TileOpened).size(), lines) << opened;
  }
}

}  // namespace
}  // namespace Korvane

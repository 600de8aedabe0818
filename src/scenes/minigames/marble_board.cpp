/*
 * Draws the marble game's ring of tiles and walks the marker around it. Initialize fills the cells
 * and places the marker; MoveMarker then plays one tween per step and puts the marker exactly on
 * the reached tile. Positions count from 1 and are checked by HasPosition before they index the
 * cells.
 */
#include "scenes/minigames/marble_board.h"

#include "engine/core/delay_while_alive.h"
#include "scenes/minigames/shown_reward.h"

namespace Korvane {

REGISTER_COMPONENT(ScEventMarbleBoardCell);
REGISTER_COMPONENT(ScEventMarbleBoardView);

MarbleTileType TileTypeOf(const MarbleRewardMaster& tile) {
  return TryParseEnum<MarbleTileType>(tile.TileType).value_or(MarbleTileType::Start);
}

void ScEventMarbleBoardCell::Initialize(const MarbleRewardMaster& tile, bool isOpened) {
  auto type = TileTypeOf(tile);
  _reward->Initialize(ShownRewardOf(tile.RewardGroupKey));
  // Opened tiles take the start's look, except a rest tile, which keeps its own.
  Ui::Look(_cellType, isOpened && type != MarbleTileType::Rest ? MarbleTileType::Start : type);
}

void ScEventMarbleBoardView::Initialize(const std::vector<Row<MarbleRewardMaster>>& tiles,
                                        const std::vector<int>& opened, int markerIdx) {
  if (tiles.size() != _cells.size()) return LogError("Marble cell length != MarbleRewardMaster length");
  Ui::FillSlots(_cells, tiles, [&](ScEventMarbleBoardCell& cell, const auto& tile) {
    cell.Initialize(*tile, std::ranges::count(opened, tile->Index) > 0);
  });
  if (!HasPosition(markerIdx)) return LogError("The marble board has no tile {}", markerIdx);
  SetMarker(markerIdx);
}

void ScEventMarbleBoardView::SetMarker(int position) {
  // MoveMarker relies on this quiet return: a lap's last step asks for a position one past the
  // ring.
  if (!HasPosition(position)) return;
  auto& cell = _cells[static_cast<size_t>(position - 1)]->Host();
  _markerScaleTween->Host().Rectangle()->anchoredPosition = cell.Rectangle()->anchoredPosition;
}

// Seven steps make a side: steps 1 to 7 are side 0, step 8 is side 1 and step 28 is side 3. The
// table maps the side to the tween's place in the list, so step 8 uses entry 2.
TweenAnimation& ScEventMarbleBoardView::SideTweenOf(int step) const {
  constexpr int StepsOfSide = 7;
  constexpr std::array<size_t, 4> TweenOfSide{0, 2, 1, 3};
  return *_markerMoveTween.at(TweenOfSide[static_cast<size_t>(std::min((step - 1) / StepsOfSide, 3))]);
}

// From 26 to 3 on 28 cells the target becomes 29, so steps 26, 27 and 28 are walked and the cheer
// follows. Equal positions play nothing and are no lap.
Task<> ScEventMarbleBoardView::MoveMarker(int oldPosIndex, int newPosIndex) {
  constexpr double StepPause = 0.2, LapCheer = 2.5;  // seconds
  if (!HasPosition(oldPosIndex) || !HasPosition(newPosIndex)) co_return;
  bool isLap = newPosIndex < oldPosIndex;
  int target = isLap ? static_cast<int>(_cells.size()) + 1 : newPosIndex;
  SetMarker(oldPosIndex);
  for (int step = oldPosIndex; step < target; ++step) {
    auto& walk = SideTweenOf(step);
    // Rebuilt for each step, as the marker has been set on another tile since this tween last ran.
    walk.Rebuild();
    walk.Restart();
    _markerScaleTween->Restart();
    co_await DelayWhileAlive(_markerScaleTween->duration + StepPause);
    SetMarker(step + 1);
    co_await DelayWhileAlive(StepPause);
  }
  if (!isLap) co_return;
  Ui::Show(_markerComplete);
  co_await DelayWhileAlive(LapCheer);
  Ui::Hide(_markerComplete);
}

}  // namespace Korvane

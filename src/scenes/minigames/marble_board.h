#pragma once

#include "engine/anim/tween_animation.h"
#include "master/event_masters.h"
#include "scenes/scene_kit.h"

namespace Korvane {

ENUM(MarbleTileType, Start, Reward, Trap, Rest);

// An unknown type counts as the start.
MarbleTileType TileTypeOf(const MarbleRewardMaster& tile);

class ScEventMarbleBoardCell final : public Component {
  COMPONENT(ScEventMarbleBoardCell, Component)
  SETTINGS((Ptr<UITypeSetting>, _cellType), (Ptr<RewardIconView>, _reward))
 public:
  // An opened reward or trap looks as plain as the start.
  void Initialize(const MarbleRewardMaster& tile, bool isOpened);
};

// The ring of tiles with the marker. Positions are counted from 1, the start.
class ScEventMarbleBoardView final : public Component {
  COMPONENT(ScEventMarbleBoardView, Component)
  SETTINGS((std::vector<Ptr<ScEventMarbleBoardCell>>, _cells, 28),
           (Ptr<TweenAnimation>, _markerScaleTween),  // on the marker, which is anchored as the cells are
           (std::vector<Ptr<TweenAnimation>>, _markerMoveTween, 4),  // of the first, third, second, last side
           (Ptr<Object>, _markerComplete))
 public:
  // Needs a tile for each cell; any other number of tiles is an error, and changes nothing.
  void Initialize(const std::vector<Row<MarbleRewardMaster>>& tiles, const std::vector<int>& opened,
                  int markerIdx);
  // To a lower position it walks only to the end of the ring, and cheers the lap.
  Task<> MoveMarker(int oldPosIndex, int newPosIndex);
  bool HasPosition(int position) const { return position >= 1 && position <= std::ssize(_cells); }

 private:
  void SetMarker(int position);
  TweenAnimation& SideTweenOf(int step) const;
};

}  // namespace Korvane

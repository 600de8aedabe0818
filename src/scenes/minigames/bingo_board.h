#pragma once

#include "engine/anim/tween_animation.h"
#include "scenes/events/event_header_view.h"
#include "scenes/minigames/bingo_game.h"

namespace Korvane {

// A cell, whose cover hides its reward.
class ScEventBingoViewItemBoardItem final : public Component {
  COMPONENT(ScEventBingoViewItemBoardItem, Component)
  SETTINGS((Ptr<UIButton>, _cover), (Ptr<RewardIconView>, _reward), (Ptr<Object>, _inLine),
           (Ptr<TweenAnimation>, _vfx), (Ptr<TweenAnimation>, _vfxBonus), (Ptr<TweenAnimation>, _vfxBingo))
 public:
  void Initialize(int rewardGroupKey, bool isOpen, bool isInLine);
  // Both end when their effect has played. The bonus is the second cell, which the server chooses.
  Task<> OpenFlow(bool isBonus);
  Task<> SetBingo();
};

// The reward for one more line.
class ScEventBingoViewItemBoardReward final : public Component {
  COMPONENT(ScEventBingoViewItemBoardReward, Component)
  SETTINGS((Ptr<RewardIconView>, _reward), (Ptr<Object>, _activeObj))
 public:
  // Returns the reward's icon, for the caller to bind; null for no reward.
  IconViewBase* Initialize(const Reward& reward, BoardRewardState state);
};

// The board of the game that the GameDataManager holds. Each reply is stored before it is staged.
class ScEventBingoViewItemBoard final : public Component {
  COMPONENT(ScEventBingoViewItemBoard, Component)
  SETTINGS((Ptr<Label>, _resetRemainText), (Ptr<Object>, _resetPanel), (Ptr<UIButton>, _resetButton),
           (std::vector<Ptr<ScEventBingoViewItemBoardItem>>, _boardItems, 25),
           (std::vector<Ptr<ScEventBingoViewItemBoardReward>>, _bingoRewards, 12),
           (int, _waitTime, 300))  // milliseconds from a pick's last effect to its rewards
 public:
  // `exchange` ends later than the event's missions and shop.
  void Initialize(EventTerms exchange, int maxPicks, Ptr<EventHeaderView> header);

  Subject<> UpdateRedDot;

 private:
  void Show();
  void ShowLineRewards();
  Task<> PickAsync(size_t cell);
  Task<> StageOpeningAsync(size_t cell, bool isBonus);
  Task<> ClaimLinesAsync();
  Task<> ResetAsync();

  EventTerms _exchange;
  int _maxPicks = 0;
  Ptr<EventHeaderView> _header;
  BingoGamePacketData _shown;  // behind the held game while a pick is staged
};

}  // namespace Korvane

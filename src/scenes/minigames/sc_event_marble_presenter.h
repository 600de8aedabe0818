#pragma once

#include "framework/presentation/animation/animation_clip_player.h"
#include "scenes/events/event_header_view.h"
#include "scenes/events/event_tabs.h"
#include "scenes/minigames/marble_board.h"

namespace Korvane {

// Shows the game that the GameDataManager holds. A roll is stored before it is staged.
class ScEventMarbleView final : public Component {
  COMPONENT(ScEventMarbleView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<EventTabs>, _tabs),
           (Ptr<ScEventMarbleBoardView>, _boardView), (Ptr<UIButton>, _diceButton),
           (Ptr<AnimationClipPlayer>, _diceAnimation), (Ptr<Image>, _diceNumImage), (Ptr<Label>, _diceNum),
           (Ptr<RewardIconView>, _gathered),  // copied for each reward
           (Ptr<ScrollView>, _rewardItemsScroll), (Ptr<Object>, _nothingGathered),
           (Ptr<UIButton>, _eventCard))  // its looks: a trap, a rest
 public:
  Task<> InitializeAsync(Shared<DataEvent> event, Row<MarbleMaster> master);

 private:
  void ShowBoard();
  // Shows the rewards that wait to be paid, with a mark on that of the tile at `newestPosition`.
  void ShowGathered(int newestPosition = 0);
  void ShowDice();
  Task<> RollAsync();
  Task<> ThrowDieAsync(int number);
  Task<> BeginLapAsync();
  void ShowCardOf(MarbleTileType type, std::vector<Reward> rewards);
  Task<> PayOutAsync(std::vector<Reward> rewards);

  EventTerms _terms;  // of the game and its missions, which may end before the shop
};

// A ring of tiles, walked by the die. Their rewards gather until a rest or a lap pays them out.
class ScEventMarblePresenter final : public ScenePresenter<E_Scene::ScEventMarble> {
  COMPONENT(ScEventMarblePresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventMarbleView>, _view))
 public:
  Task<> InitializeAsync() override;
};

}  // namespace Korvane

#pragma once

#include "scenes/events/event_tabs.h"
#include "scenes/minigames/bingo_board.h"

namespace Korvane {

class ScEventBingoView final : public Component {
  COMPONENT(ScEventBingoView, Component)
  SETTINGS((Ptr<EventHeaderView>, _header), (Ptr<EventTabs>, _tabs), (Ptr<ScEventBingoViewItemBoard>, _board))
 public:
  Task<> InitializeAsync(Shared<DataEvent> event, Row<BingoMaster> master);

 private:
  void SetRedDot();

  EventTerms _exchange;  // of the board
};

// Five by five covered rewards. When the event has ended, its board may be played for some days more.
class ScEventBingoPresenter final : public ScenePresenter<E_Scene::ScEventBingo> {
  COMPONENT(ScEventBingoPresenter, ScenePresenterBase)
  SETTINGS((Ptr<ScEventBingoView>, _view))
 public:
  Task<> InitializeAsync() override;
};

}  // namespace Korvane

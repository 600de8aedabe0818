#pragma once

#include "api/battle/battle_report.h"
#include "data/enums/common_enums.h"
#include "engine/core/lifetime.h"

namespace Korvane {

class BattleManager;
class PopupBattleResult;
class PopupBattleResult_01;
class PopupBattleResultWorldClearMission;

// The two pages of a run's result, and the ways on from them. It lasts as long as their buttons.
class BattleResultFlow : public std::enable_shared_from_this<BattleResultFlow> {
 public:
  using Reward = Api::Battle::ClearRoom::Reward;
  BattleResultFlow(BattleManager& battle, bool isClear, Reward reward);

  // Ends when the first page waits for the player.
  Task<> ShowAsync();

 private:
  using Page = Ptr<PopupBattleResult>;
  // The run is over, so a page that can't be shown leaves no other way than out.
  Task<> ShowOrLeaveAsync(Task<> page);
  Task<> ShowFirstPageAsync();
  Task<> EnterAsync(Page page, bool playsRankUp);
  Task<> ShowSecondPageAsync();
  void OfferTeamCare(Ptr<PopupBattleResultWorldClearMission> page);
  void OfferRestart(Page page);
  // One choice at a time, and none after the one that leads away.
  void On(const Stream<Unit>& clicks, std::function<Task<>()> choice);
  Task<> ChooseAsync(std::function<Task<>()> choice);

  Task<> RunAgainAsync(Page page);
  Task<> RunNextAsync(Page page);
  Task<> CloseAsync();
  Task<> LeaveAsync(E_Scene scene, int64_t heroUid = 0);
  Task<> RefreshTowerAsync();

  LifePtr<BattleManager> _battle;
  bool _isClear;
  Reward _reward;
  E_Scene _returnScene;
  Ptr<PopupBattleResult_01> _firstPage;
  Subscriptions _buttons;  // of the page in front
  bool _isChoosing = false;
  bool _isPageEntering = false;
};

}  // namespace Korvane
